// Calls between apartments: whose thread, in which order, and what becomes of the arguments.

#include <condition_variable>
#include <deque>

#include "tests/platform/com_fixture.h"

// Calls an object from threads that are apartments of their own, and checks where the calls run,
// who counts as the caller, what comes back and what happens when an apartment ends. A Passage is
// made on the owner's thread, and its Get turns it into a proxy on the calling thread. The call
// then needs the owner to serve it, in WaitWithMessagePump, Join, a message loop or an outgoing
// call of its own; a plain wait or Sleep leaves it queued. The macro describes the methods that a
// proxy can carry.
MARSHAL_INTERFACE(IActor, &IActor::Act, &IActor::Exchange, &IActor::Answer);

class Apartments : public testing::Test {
protected:
    // The test's thread must be an apartment too, because objects made on it are called from
    // others. The destructor balances this one call.
    Apartments() { CoInitialize(nullptr); }
    ~Apartments() override { CoUninitialize(); }

    // The thread whose call runs here, 0 for none.
    static DWORD Caller() {
        DWORD thread = 0;
        return SUCCEEDED(CoGetCallerTID(&thread)) ? thread : 0;
    }
};

TEST_F(Apartments, CallsRunOnTheOwnersThreadWhileItWaits) {
    const DWORD home = GetCurrentThreadId();
    // Atomic, because the other thread writes it and this one reads it while serving.
    std::atomic<DWORD> otherThread = 0;
    int calls = 0;
    const auto actor = CActor::Create();
    actor->act = [&](LONG number, IActor* caller) {
        EXPECT_EQ(GetCurrentThreadId(), home);
        EXPECT_EQ(number, calls++);
        // Calls back into the thread that is waiting for this very call, so that thread must serve
        // calls while it waits.
        const HRESULT result = caller->Act(number, nullptr);
        // The nested call has ended by now, and the outer caller must be known again.
        EXPECT_EQ(Caller(), otherThread);
        return result;
    };
    Passage passage(actor);

    int callbacks = 0;
    ApartmentThread other([&] {
        const DWORD self = GetCurrentThreadId();
        otherThread = self;
        const auto mine = CActor::Create();
        mine->act = [&](LONG number, IActor*) {
            EXPECT_EQ(GetCurrentThreadId(), self);
            EXPECT_EQ(Caller(), home);
            EXPECT_EQ(number, callbacks++);
            return S_OK;
        };
        const auto theirs = passage.Get();
        for (LONG i = 0; i < 100; ++i) EXPECT_EQ(theirs->Act(i, mine), S_OK);
    });

    // Nobody sets this event, so the wait runs its full second and serves the 100 calls meanwhile.
    // Served calls must not end it early, hence the lower bound.
    TestEvent never;
    const DWORD start = GetTickCount();
    EXPECT_FALSE(WaitWithMessagePump(never, 1000));
    const DWORD waited = GetTickCount() - start;
    EXPECT_GE(waited, 1000u);
    EXPECT_LE(waited, 10000u);
    EXPECT_EQ(calls, 100);
    EXPECT_EQ(callbacks, 100);
    EXPECT_EQ(Caller(), 0u);
}

TEST_F(Apartments, AThreadWhoseCallRunsBeneathAnotherIsACallerToo) {
    const auto actor = CActor::Create();
    // Each passage can be used only once, and two threads need a proxy.
    Passage first(actor), second(actor);
    DWORD outer = 0;
    actor->act = [&](LONG number, IActor*) {
        if (number == 0) {
            outer = Caller();
            // The temporary thread object is destroyed at the end of this block and waits there,
            // serving. So call 1 runs on the same thread while call 0 is still on its stack.
            ApartmentThread other([&] { EXPECT_EQ(second.Get()->Act(1, nullptr), S_OK); });
        } else {
            // Caller names the innermost call's thread, but IsCalledBy has to find both. Once call
            // 0 has returned, its thread no longer counts.
            EXPECT_NE(Caller(), outer);
            EXPECT_TRUE(IsCalledBy(Caller()) && IsCalledBy(outer));
        }
        return S_OK;
    };
    ApartmentThread one([&] { EXPECT_EQ(first.Get()->Act(0, nullptr), S_OK); });
    one.Join();
    EXPECT_TRUE(outer && !IsCalledBy(outer));
}

TEST_F(Apartments, ACallerServesCallsButNoMessages) {
    const auto actor = CActor::Create();
    actor->act = [](LONG, IActor* caller) {
        // Keeps the caller waiting for 200 ms, long enough for its timer of 10 ms to fall due
        // during the call.
        Sleep(200);
        return caller->Act(0, nullptr);
    };
    Passage passage(actor);

    ApartmentThread other([&] {
        bool inCall = false, served = false, ticked = false;
        const auto mine = CActor::Create();
        mine->act = [&](LONG, IActor*) {
            EXPECT_TRUE(inCall);
            served = true;
            return S_OK;
        };
        // The timer's callback is a plain function and cannot capture, so it reaches the local
        // flag through this pointer.
        static thread_local bool* tick;
        tick = &ticked;
        const UINT_PTR timer = SetTimer(nullptr, 0, 10, [](HWND, UINT, UINT_PTR, DWORD) { *tick = true; });
        // Queued before the call. If the wait within the call took messages, this one would be
        // missing below.
        EXPECT_TRUE(PostThreadMessageA(GetCurrentThreadId(), WM_USER + 106, 1, 2));

        inCall = true;
        EXPECT_EQ(passage.Get()->Act(0, mine), S_OK);
        inCall = false;
        EXPECT_TRUE(served);
        EXPECT_FALSE(ticked);

        MSG message;
        // The posted message comes first, since a timer message is made only when no posted one is
        // waiting. The timer's callback runs in DispatchMessageA, so ticked turns true only there.
        EXPECT_TRUE(GetMessageA(&message, nullptr, 0, 0));
        EXPECT_EQ(message.message, WM_USER + 106);
        EXPECT_TRUE(GetMessageA(&message, nullptr, 0, 0));
        DispatchMessageA(&message);
        EXPECT_TRUE(ticked);
        KillTimer(nullptr, timer);
    });
    other.Join();
}

TEST_F(Apartments, AWaitWithoutTimeServesWhatIsQueued) {
    TestEvent called;
    const auto actor = CActor::Create();
    actor->act = [&](LONG, IActor*) { return SetEvent(called) ? S_OK : E_FAIL; };
    Passage passage(actor);
    ApartmentThread other([&] { EXPECT_EQ(passage.Get()->Act(0, nullptr), S_OK); });
    Sleep(100);  // the call waits by now
    // A plain wait serves nothing, so the event stays unset although the call is queued.
    EXPECT_EQ(WaitForSingleObject(called, 0), WAIT_TIMEOUT);
    // Even with a time of 0 the queued call is served before the wait gives up, and it sets the
    // event that is waited for.
    EXPECT_TRUE(WaitWithMessagePump(called, 0));
    other.Join();
}

TEST_F(Apartments, AMessageLoopServesACallThatCameDuringAnother) {
    const DWORD home = GetCurrentThreadId();
    TestEvent running;
    const auto actor = CActor::Create();
    actor->act = [&](LONG number, IActor*) {
        if (number == 0) {
            SetEvent(running);
            Sleep(100);  // the second call wakes the thread here, in vain
        } else {
            // This message is what lets GetMessageA below return, so its return shows that call 1
            // has been served.
            PostThreadMessageA(home, WM_USER, 0, 0);
        }
        return S_OK;
    };
    Passage first(actor), second(actor);
    ApartmentThread one([&] { EXPECT_EQ(first.Get()->Act(0, nullptr), S_OK); });
    ApartmentThread other([&] {
        // The proxy is fetched before the wait, so that once call 0 runs nothing but the call
        // itself is left to do within its 100 ms.
        const auto proxy = second.Get();
        WaitForSingleObject(running, INFINITE);
        EXPECT_EQ(proxy->Act(1, nullptr), S_OK);
    });
    // Wakes the thread if nothing else does.
    const UINT_PTR rescue = SetTimer(nullptr, 0, 5000, [](HWND, UINT, UINT_PTR, DWORD) {});
    const DWORD start = GetTickCount();
    MSG message;
    EXPECT_TRUE(GetMessageA(&message, nullptr, 0, 0));
    // The limit lies below the 5000 ms of the rescue timer: a loop that only the timer woke fails
    // here instead of hanging.
    EXPECT_LT(GetTickCount() - start, 4000u);
    KillTimer(nullptr, rescue);
    one.Join();
    other.Join();
}

// A window toolkit runs the thread: calls wake its event loop, and waits sleep in it.
TEST_F(Apartments, AThreadMayWaitInAnEventLoopOfItsOwn) {
    struct EventLoop final : ThreadWaiter {
        void Wait(PlatformClock::time_point until, bool) override {
            std::unique_lock lock(mutex);
            // The deadline is in the platform's time and is converted for the condition variable.
            // The flag keeps a Wake that comes before the wait begins, which notify_one alone
            // would lose.
            condition.wait_until(lock, PlatformClock::RealTime(until), [&] { return woken; });
            woken = false;
            ++waits;
        }
        void Wake() override {
            std::lock_guard lock(mutex);
            woken = true;
            condition.notify_one();
        }
        std::mutex mutex;
        std::condition_variable condition;
        bool woken = false;
        int waits = 0;
    };
    const auto loop = std::make_shared<EventLoop>();
    // Set before the other thread exists, so that its first call already finds this waiter.
    SetThreadWaiter(loop);

    int calls = 0;
    const auto actor = CActor::Create();
    actor->act = [&](LONG, IActor* caller) {
        ++calls;
        return caller->Act(0, nullptr);
    };
    Passage passage(actor);
    TestEvent done;
    ApartmentThread other([&] {
        const auto mine = CActor::Create();
        const auto proxy = passage.Get();
        EXPECT_EQ(proxy->Act(0, mine), S_OK);
        EXPECT_EQ(proxy->Act(0, mine), S_OK);
        SetEvent(done);
    });
    // Plays the toolkit's part: serve what is queued, then sleep until the time that ServeThread
    // returns, or for a second at most. It ends once a call has been served; what is left is up to
    // WaitWithMessagePump, which sleeps in the same loop.
    while (calls == 0)
        loop->Wait(std::min(ServeThread(), PlatformClock::now() + std::chrono::seconds(1)), true);
    EXPECT_TRUE(WaitWithMessagePump(done, 5000));
    EXPECT_EQ(calls, 2);
    EXPECT_GT(loop->waits, 0);
    // Takes the waiter away again, so that Join and later tests on this thread wait in the usual
    // way.
    SetThreadWaiter(nullptr);
    other.Join();
}

TEST_F(Apartments, ArgumentsComeBack) {
    const auto actor = CActor::Create();
    Passage passage(actor);
    ApartmentThread other([&] {
        const auto proxy = passage.Get();
        // The zero in the middle shows that the length of 3 is carried, not the text up to the
        // first zero.
        const CComBSTR text(3, u"a\0b");
        CComBSTR copy;
        VARIANT_BOOL done = VARIANT_FALSE;
        CComPtr<IActor> same;
        // S_FALSE is a success other than S_OK and must arrive unchanged, along with all three
        // results.
        EXPECT_EQ(proxy->Answer(text, &copy, &done, &same), S_FALSE);
        EXPECT_EQ(copy, text);
        EXPECT_EQ(done, VARIANT_TRUE);
        // The object returns itself, and the caller must get the proxy it already has, not a
        // second one.
        EXPECT_EQ(same.p, proxy.p);
    });
    other.Join();
}

TEST_F(Apartments, ProxiesAnswerWhatTheObjectAnswers) {
    const auto actor = CActor::Create();
    Passage passage(actor);
    ApartmentThread other([&] {
        const auto proxy = passage.Get();
        EXPECT_TRUE(CComQIPtr<IDispatch>(proxy).IsEqualObject(proxy));
        CComPtr<IStream> stream;
        // The object has no such interface, so this is its own answer. IUndescribed below it does
        // have, but without a description no proxy can be made, and the log names the id.
        EXPECT_EQ(proxy.QueryInterface(&stream), E_NOINTERFACE);

        // Static, so that the lambda can use it without a capture.
        static std::string log;
        const DebugOutput before = SetDebugOutput([](std::string_view text) { log += text; });
        CComPtr<IUndescribed> undescribed;
        EXPECT_EQ(proxy.QueryInterface(&undescribed), E_NOINTERFACE);
        EXPECT_NE(log.find("{A1D4B2F0-6C7E-4E53-9A58-0B0F6A3C1E02}"), std::string::npos) << log;
        // LocalOnly is missing from the macro's list, so the call never reaches the object, which
        // would return S_OK. Slot 10 follows from counting from 0: seven methods of IDispatch,
        // then Act 7, Exchange 8, Answer 9.
        EXPECT_EQ(proxy->LocalOnly(), E_NOTIMPL);
        EXPECT_NE(log.find("IActor slot 10"), std::string::npos) << log;
        SetDebugOutput(before);
    });
    other.Join();
}

// An array in an array, as an event carries a pointer; and the way back.
TEST_F(Apartments, PointersInNestedArraysAreExchanged) {
    const DWORD home = GetCurrentThreadId();
    // The result has three elements: empty, the text, and an inner array of two with the object at
    // index 1. The elements left out travel as an empty variant and a null pointer.
    // SafeArrayPutElement stores copies, so the outer array does not depend on the local inner
    // one.
    const auto nest = [](IUnknown* object) {
        CComVariant inner;
        inner.vt = VT_ARRAY | VT_UNKNOWN;
        inner.parray = SafeArrayCreateVector(VT_UNKNOWN, 0, 2);
        LONG index = 1;
        SafeArrayPutElement(inner.parray, &index, object);
        CComVariant outer;
        outer.vt = VT_ARRAY | VT_VARIANT;
        outer.parray = SafeArrayCreateVector(VT_VARIANT, 0, 3);
        const CComVariant text(u"text");
        SafeArrayPutElement(outer.parray, &index, &text);
        index = 2;
        SafeArrayPutElement(outer.parray, &index, &inner);
        return outer;
    };
    const auto unnest = [](const VARIANT& outer) {
        CComVariant inner;
        LONG index = 2;
        EXPECT_EQ(SafeArrayGetElement(outer.parray, &index, inner.Out()), S_OK);
        CComPtr<IUnknown> object;
        index = 1;
        EXPECT_EQ(SafeArrayGetElement(inner.parray, &index, &object), S_OK);
        return object;
    };

    const auto actor = CActor::Create();
    actor->act = [&](LONG, IActor*) {
        EXPECT_EQ(GetCurrentThreadId(), home);
        return S_OK;
    };
    // CActor has IUnknown twice, through IActor and through IUndescribed, so the cast has to
    // choose one. The pointer that comes back is compared with it.
    const CComPtr<IUnknown> original(static_cast<IActor*>(actor.p));
    actor->exchange = [&](const VARIANT& in, VARIANT* out) {
        // An empty argument asks for the nested pointer; anything else is that array on its way
        // back. At home it must hold the object itself, not a proxy of a proxy.
        if (in.vt == VT_EMPTY) return VariantCopy(out, &static_cast<const VARIANT&>(nest(original)));
        EXPECT_EQ(unnest(in).p, original.p);
        return S_OK;
    };
    Passage passage(actor);
    ApartmentThread other([&] {
        const auto proxy = passage.Get();
        CComVariant nested, ignored;
        ASSERT_EQ(proxy->Exchange(CComVariant(), &nested), S_OK);
        const CComQIPtr<IActor> received(unnest(nested));
        ASSERT_TRUE(received);
        // The pointer from within the arrays must be a working proxy: act checks that this call
        // runs on the home thread.
        EXPECT_EQ(received->Act(0, nullptr), S_OK);
        EXPECT_EQ(proxy->Exchange(nested, &ignored), S_OK);
    });
    other.Join();
}

TEST_F(Apartments, CallsToAnEndedApartmentFail) {
    std::unique_ptr<Passage> passage;
    TestEvent ready, called;
    DWORD ended = 0;
    ApartmentThread owner([&] {
        // Made on the owner's thread, which ties the object to the apartment that is about to end.
        passage = std::make_unique<Passage>(CActor::Create());
        SetEvent(ready);
        // A plain wait, so the call stays queued and is never served; the end of the apartment has
        // to fail it.
        WaitForSingleObject(called, INFINITE);
        Sleep(100);  // the caller waits by now
        ended = GetTickCount();
    });
    WaitForSingleObject(ready, INFINITE);
    const auto proxy = passage->Get();
    SetEvent(called);
    EXPECT_EQ(proxy->Act(0, nullptr), RPC_E_DISCONNECTED);
    // The waiting caller must be let go soon after the end.
    EXPECT_LE(GetTickCount() - ended, 5000u);
    // A call begun after the end fails in the same way.
    EXPECT_EQ(proxy->Act(0, nullptr), RPC_E_DISCONNECTED);
    const DWORD id = owner.id;
    owner.Join();
    // Join has waited for the thread to end, so its id no longer names a thread that takes
    // messages.
    EXPECT_FALSE(PostThreadMessageA(id, WM_USER, 0, 0));
    EXPECT_EQ(GetLastError(), ERROR_INVALID_THREAD_ID);
}

TEST_F(Apartments, TheObjectGoesWithItsLastProxy) {
    auto held = std::make_shared<int>();  // by the object, for as long as it lives
    const std::weak_ptr<int> alive = held;
    CComPtr<CComObject<CActor>> actor = CActor::Create();
    // Moved into the function, the pointer has the object as its only owner, so alive expires
    // exactly when the object is destroyed.
    actor->act = [held = std::move(held)](LONG, IActor*) { return S_OK; };
    Passage passage(actor);
    // From here on the object lives only by the reference within the passage, and later by the
    // proxy.
    actor.Release();
    ApartmentThread other([&] {
        auto proxy = passage.Get();
        EXPECT_EQ(proxy->Act(0, nullptr), S_OK);
        EXPECT_FALSE(alive.expired());
        proxy.Release();
    });
    other.Join();
    MSG none;
    PeekMessageA(&none, nullptr, 0, 0, PM_NOREMOVE);  // nobody waits for a release, so it may still be queued
    EXPECT_TRUE(alive.expired());
}

TEST_F(Apartments, AnExceptionEndsAtTheCall) {
    const auto actor = CActor::Create();
    // Thrown on the home thread while it waits in Join. The code within the exception must reach
    // the caller as the result, and the wait must go on undisturbed.
    actor->act = [](LONG, IActor*) -> HRESULT { throw CAtlException(DISP_E_BADINDEX); };
    Passage passage(actor);
    ApartmentThread other([&] { EXPECT_EQ(passage.Get()->Act(0, nullptr), DISP_E_BADINDEX); });
    other.Join();
}

// Apartments that call each other crosswise, keep and drop what they are given, and end in the midst of it.
TEST_F(Apartments, MayComeAndGoWhileOthersCall) {
    constexpr int apartments = 6, rounds = 20, calls = 50;
    std::atomic<int> bodies = 0, wrongThread = 0, unexpected = 0;
    for (int round = 0; round < rounds; ++round) {
        // A table of 6 by 6: thread self fills row self, one passage for each reader, and later
        // reads column self. Thread 2 writes 12 to 17 and reads 2, 8, 14 and so on, so no two
        // threads write the same slot.
        std::vector<std::unique_ptr<Passage>> passages(apartments * apartments);
        std::atomic<int> ready = 0;
        const auto live = [&](int self) {
            const DWORD id = GetCurrentThreadId();
            std::deque<CComPtr<IActor>> kept;
            const auto mine = CActor::Create();
            // Each call goes back to its caller with a depth one less, so a call with 3 bounces
            // between the two apartments until it reaches 0.
            mine->act = [&](LONG depth, IActor* caller) {
                ++bodies;
                if (GetCurrentThreadId() != id) ++wrongThread;
                if (caller) kept.push_back(caller);
                // At most three pointers are kept; a fourth drops the oldest, so proxies are
                // released in the middle of calls.
                if (kept.size() > 3) kept.pop_front();
                return depth > 0 && caller ? caller->Act(depth - 1, mine) : S_OK;
            };
            for (int other = 0; other < apartments; ++other)
                passages[self * apartments + other] = std::make_unique<Passage>(mine);
            // Counted only after the row is complete. Nobody reads a column before all six have
            // got here.
            ++ready;
            TestEvent never;
            while (ready < apartments) WaitWithMessagePump(never, 1);

            std::vector<CComPtr<IActor>> others;
            for (int other = 0; other < apartments; ++other)
                others.push_back(passages[other * apartments + self]->Get());
            // Thread 0 makes 50 calls and thread 5 makes 300, so the early ones end while others
            // still call them. That is why RPC_E_DISCONNECTED is accepted besides S_OK.
            for (int call = 0; call < calls * (self + 1); ++call) {
                const HRESULT result = others[call % apartments]->Act(call % 4, mine);
                if (result != S_OK && result != RPC_E_DISCONNECTED) ++unexpected;
            }
            kept.clear();
        };
        // Declared last and so destroyed first: all threads are joined before the passages and the
        // counter they use go away.
        std::vector<std::unique_ptr<ApartmentThread>> threads;
        for (int self = 0; self < apartments; ++self)
            threads.push_back(std::make_unique<ApartmentThread>([&, self] { live(self); }));
    }
    EXPECT_EQ(wrongThread, 0);
    EXPECT_EQ(unexpected, 0);
    // The threads begin 50 * 21 = 1050 calls a round, 21000 in all. More than 1000 bodies shows
    // that the test did not pass merely on failed calls.
    EXPECT_GT(bodies, rounds * calls);
}
