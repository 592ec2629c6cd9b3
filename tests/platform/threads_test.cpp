// Waits, events, messages and timers.

#include <gmock/gmock.h>

#include <set>

#include "tests/platform/com_fixture.h"

namespace {

// The unsigned difference stays right when the tick count wraps around to zero.
DWORD TicksSince(DWORD start) {
    return GetTickCount() - start;
}

}  // namespace

TEST(Waits, LeaveTheThreadsOwnMessagesInTheQueue) {
    TestEvent ready, done;
    ApartmentThread waiter([&] {
        SetEvent(ready);
        // The messages posted below arrive during this wait, which must leave them and their order
        // alone.
        EXPECT_TRUE(WaitWithMessagePump(done, INFINITE));
        MSG message;
        EXPECT_TRUE(GetMessageA(&message, nullptr, 0, 0));
        EXPECT_EQ(message.message, WM_USER + 105);
        EXPECT_EQ(message.lParam, 7);
        // WM_QUIT makes GetMessageA return false.
        EXPECT_FALSE(GetMessageA(&message, nullptr, 0, 0));
        // What stands behind WM_QUIT can still be fetched.
        EXPECT_TRUE(PeekMessageA(&message, nullptr, 0, 0, PM_REMOVE));
        EXPECT_EQ(message.message, WM_USER + 106);
        EXPECT_FALSE(PeekMessageA(&message, nullptr, 0, 0, PM_REMOVE));
    });
    // Posting starts only once the waiter is running.
    WaitForSingleObject(ready, INFINITE);
    PostThreadMessageA(waiter.id, WM_USER + 105, 0, 7);
    PostThreadMessageA(waiter.id, WM_QUIT, 0, 0);
    PostThreadMessageA(waiter.id, WM_USER + 106, 0, 0);
    // Gives the waiter time to meet the messages while it still waits.
    Sleep(100);
    SetEvent(done);
}

// After something was served the whole time runs again, but never beyond twice the time.
// The upper limits leave room for a busy machine.
TEST(Waits, LastAtMostTwiceTheirTime) {
    TestEvent never;
    DWORD start = GetTickCount();
    EXPECT_FALSE(WaitWithMessagePump(never, 300));
    EXPECT_GE(TicksSince(start), 300u);
    // With nothing to serve, the wait must not run a second time; 590 lies just below twice 300.
    EXPECT_LE(TicksSince(start), 590u);

    // Its ticks are served during the wait and restart the time again and again. The wait must
    // still come to an end.
    const UINT_PTR timer = SetTimer(nullptr, 0, 100, [](HWND, UINT, UINT_PTR, DWORD) {});
    start = GetTickCount();
    EXPECT_FALSE(WaitWithMessagePump(never, 300));
    EXPECT_GE(TicksSince(start), 300u);
    EXPECT_LE(TicksSince(start), 3000u);
    KillTimer(nullptr, timer);
}

TEST(Waits, EndInnermostFirst) {
    // Static because a timer callback is a plain function pointer and cannot capture anything.
    static TestEvent outer, inner;
    static int ended;
    ended = 0;
    ResetEvent(outer);
    const UINT_PTR timer = SetTimer(nullptr, 0, 10, [](HWND, UINT, UINT_PTR id, DWORD) {
        // Without this the inner wait would serve the same timer again and enter the callback
        // anew.
        KillTimer(nullptr, id);
        SetEvent(outer);
        // The outer event is already set, but the outer wait cannot return while this callback
        // runs on its stack. So the inner wait counts 1 and the outer one 2.
        EXPECT_FALSE(WaitWithMessagePump(inner, 100));
        EXPECT_EQ(++ended, 1);
    });
    EXPECT_NE(timer, 0u);
    EXPECT_TRUE(WaitWithMessagePump(outer, INFINITE));
    EXPECT_EQ(++ended, 2);
}

TEST(Waits, TellInputFromSignals) {
    TestEvent event(FALSE);
    const HANDLE handle = event;
    // With a timeout of 0 this only looks at the present state.
    const auto wait = [&] { return MsgWaitForMultipleObjects(1, &handle, FALSE, 0, QS_ALLINPUT); };
    EXPECT_EQ(wait(), WAIT_TIMEOUT);
    PostThreadMessageA(GetCurrentThreadId(), WM_USER, 0, 0);
    // Input is reported by the index after the last handle, here 1.
    EXPECT_EQ(wait(), WAIT_OBJECT_0 + 1);
    EXPECT_EQ(wait(), WAIT_OBJECT_0 + 1);  // seen, but still there
    SetEvent(event);
    // The message is still in the queue, but a signalled handle goes before input.
    EXPECT_EQ(wait(), WAIT_OBJECT_0);
    EXPECT_EQ(WaitForSingleObject(event, 0), WAIT_TIMEOUT);  // it has reset itself
    MSG message;
    EXPECT_TRUE(PeekMessageA(&message, nullptr, WM_USER, WM_USER, PM_REMOVE));
    EXPECT_EQ(wait(), WAIT_TIMEOUT);
}

TEST(Handles, AreNeverUsedTwice) {
    TestEvent open;
    std::set<HANDLE> seen{open};
    for (int i = 0; i < 100000; ++i) {
        const HANDLE handle = CreateEvent(nullptr, TRUE, FALSE, nullptr);
        ASSERT_NE(handle, nullptr);
        // A handle must survive being stored in 32 bits.
        ASSERT_EQ(ULongToHandle(HandleToULong(handle)), handle);
        ASSERT_TRUE(seen.insert(handle).second);
        ASSERT_TRUE(CloseHandle(handle));
    }
    seen.erase(open);
    // The closed handles must stay invalid even after so many new ones, so a stale one cannot hit
    // a later object.
    for (const HANDLE handle : seen) ASSERT_FALSE(SetEvent(handle));
    EXPECT_EQ(GetLastError(), ERROR_INVALID_HANDLE);
    // None of those calls has reached the event that is still open.
    EXPECT_EQ(WaitForSingleObject(open, 0), WAIT_TIMEOUT);
}

TEST(Handles, MayBeClosedUnderAWait) {
    const HANDLE event = CreateEvent(nullptr, TRUE, FALSE, nullptr);
    TestEvent begins;
    ApartmentThread waiter([&] {
        SetEvent(begins);
        // The event is closed halfway through, after about 200 of the 400 ms. The wait neither
        // fails nor returns early.
        EXPECT_EQ(WaitForSingleObject(event, 400), WAIT_TIMEOUT);
    });
    WaitForSingleObject(begins, INFINITE);
    Sleep(200);
    EXPECT_TRUE(CloseHandle(event));
    // For new calls the handle is gone at once.
    EXPECT_FALSE(SetEvent(event));
}

TEST(Timers, CollapseMissedTicks) {
    static int ticks;
    ticks = 0;
    const UINT_PTR timer = SetTimer(nullptr, 0, 100, [](HWND, UINT message, UINT_PTR, DWORD) {
        EXPECT_EQ(message, WM_TIMER);
        ++ticks;
    });
    // Ten periods pass without a message being fetched, yet only one tick is delivered afterwards.
    Sleep(1000);
    PostThreadMessageA(GetCurrentThreadId(), WM_USER, 0, 0);
    MSG message;
    EXPECT_TRUE(GetMessageA(&message, nullptr, 0, 0));
    EXPECT_EQ(message.message, WM_USER);  // timers stand behind what was posted
    while (PeekMessageA(&message, nullptr, 0, 0, PM_REMOVE)) DispatchMessageA(&message);
    EXPECT_EQ(ticks, 1);
    EXPECT_TRUE(KillTimer(nullptr, timer));
    EXPECT_FALSE(KillTimer(nullptr, timer));
}

TEST(Threads, SignalTheirEnd) {
    DWORD id = 0;
    const HANDLE thread = CreateThread(
        nullptr, 0, [](LPVOID value) -> DWORD { return *static_cast<DWORD*>(value); }, &id, 0, &id);
    ASSERT_NE(thread, nullptr);
    // The handle of a thread becomes signalled when the thread ends.
    EXPECT_EQ(WaitForSingleObject(thread, INFINITE), WAIT_OBJECT_0);
    // Only events can be set, even though a thread can be waited for in the same way.
    EXPECT_FALSE(SetEvent(thread));
    EXPECT_TRUE(CloseHandle(thread));
}

TEST(Clock, CanRunFasterForTests) {
    const auto real = std::chrono::steady_clock::now();
    const DWORD start = GetTickCount();
    TestEvent never;
    ApartmentThread sleeper([] { Sleep(60000); });  // also one that sleeps already
    PlatformClock::SetSpeed(1000);
    // A minute at a thousandfold speed takes about 60 ms of real time.
    EXPECT_FALSE(WaitWithMessagePump(never, 60000));
    sleeper.Join();
    // The speed holds for the whole process and must be back to normal for later tests.
    PlatformClock::SetSpeed(1);
    EXPECT_GE(TicksSince(start), 60000u);
    EXPECT_LT(std::chrono::steady_clock::now() - real, std::chrono::seconds(10));
}

// Otherwise what somebody waits for would be late whenever the machine is busy.
TEST(Clock, DoesNotRunFasterForThreadsThatWork) {
    using std::chrono::milliseconds, std::chrono::steady_clock;
    const DWORD start = GetTickCount();
    const auto begin = steady_clock::now();
    PlatformClock::SetSpeed(1000);
    // Keeps the thread busy without waiting, so its clock must keep to real time despite the
    // speed.
    while (steady_clock::now() - begin < milliseconds(50)) {
    }
    const DWORD passed = TicksSince(start);
    const auto real = std::chrono::duration_cast<milliseconds>(steady_clock::now() - begin);
    PlatformClock::SetSpeed(1);
    // The extra millisecond allows for ticks being whole numbers.
    EXPECT_LE(passed, real.count() + 1);
}

TEST(Clock, ConvertsDates) {
    // A date counts days from 30 December 1899, so 2.5 is noon on 1 January 1900. In a negative
    // one the fraction still counts forward within the day: -1.25 is 29 December at 6:00. The
    // third field of the time is the day of the week, with Sunday as 0.
    const struct {
        DATE date;
        SYSTEMTIME time;
    } cases[] = {
        {0, {1899, 12, 6, 30, 0, 0, 0, 0}},       {2.5, {1900, 1, 1, 1, 12, 0, 0, 0}},
        {-1.25, {1899, 12, 5, 29, 6, 0, 0, 0}},   {45351.99998842593, {2024, 2, 4, 29, 23, 59, 59, 0}},
        {2958465, {9999, 12, 5, 31, 0, 0, 0, 0}},
    };
    for (const auto& [date, time] : cases) {
        SYSTEMTIME back{};
        EXPECT_TRUE(VariantTimeToSystemTime(date, &back));
        EXPECT_EQ(std::memcmp(&back, &time, sizeof time), 0) << date;
        DATE again = 99;
        EXPECT_TRUE(SystemTimeToVariantTime(&time, &again));
        EXPECT_NEAR(again, date, 1e-8);
    }
    DATE unchanged = 1;
    // 2023 had no 29 February; the conversion fails and leaves the output as it was.
    const SYSTEMTIME wrong{2023, 2, 0, 29, 0, 0, 0, 0};
    EXPECT_FALSE(SystemTimeToVariantTime(&wrong, &unchanged));
    EXPECT_EQ(unchanged, 1);
}

// Each fiber has a stack and exceptions of its own, whoever switches to it.
TEST(Fibers, TakeTurns) {
    struct Turns {
        std::vector<std::string> log;
        LPVOID main = nullptr;
    } turns;
    // The conversion fails if the thread is a fiber already, which is just as good here.
    const bool converted = ConvertThreadToFiber(nullptr) != nullptr;
    EXPECT_TRUE(converted || IsThreadAFiber());
    turns.main = GetCurrentFiber();
    const auto run = [](LPVOID parameter) {
        Turns& turns = *static_cast<Turns*>(parameter);
        try {
            throw std::runtime_error("own");
        } catch (const std::exception&) {
            // Volatile, so that the array is really filled and the stack has to grow; the element
            // read is 0 and gives "first0".
            volatile char large[1 << 20] = {};  // more than a page
            turns.log.push_back("first" + std::to_string(large[1000]));
            // Leaves in the middle of the handler. The next turn goes on here and must find "own"
            // as the current exception, although the main fiber has handled others meanwhile.
            SwitchToFiber(turns.main);
            try {
                throw;  // the one that is being handled here
            } catch (const std::exception& error) {
                turns.log.push_back(error.what());
            }
        }
        // A fiber function must not return, as that would end the thread.
        SwitchToFiber(turns.main);
    };
    const LPVOID fibers[] = {CreateFiber(0, run, &turns), CreateFiber(0, run, &turns)};
    for (int round = 0; round < 2; ++round) {
        for (const LPVOID fiber : fibers) {
            try {
                throw std::runtime_error("main");
            } catch (const std::exception&) {
                // The main fiber also switches inside a handler and must find its own exception
                // when it comes back.
                SwitchToFiber(fiber);
                try {
                    throw;
                } catch (const std::exception& error) {
                    turns.log.push_back(error.what());
                }
            }
        }
    }
    // Both fibers are suspended in their last switch, so neither is running when it is deleted.
    for (const LPVOID fiber : fibers) DeleteFiber(fiber);
    EXPECT_THAT(turns.log,
                testing::ElementsAre("first0", "main", "first0", "main", "own", "main", "own", "main"));
}
