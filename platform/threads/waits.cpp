/*
 * Builds events, thread ends and waits on one signalled flag for each object. A wait puts the
 * calling thread on the object's list, then goes round a loop: test the flag, serve what this kind
 * of wait lets in, sleep. Setting the flag wakes the threads on the list, and each tests again for
 * itself. Joining the list comes before the first test, so a signal that falls between a test and
 * the sleep still ends that sleep.
 */
#include <pthread.h>

#include <algorithm>
#include <filesystem>
#include <thread>

#include "platform/system/debug.h"
#include "platform/threads/checks.h"
#include "platform/threads/thread.h"

namespace {

// Something that can be signalled and waited for.
class Waitable : public KernelObject {
public:
    Waitable(bool manualReset, bool signalled) : m_manualReset(manualReset), m_signalled(signalled) {}

    void Set() {
        std::lock_guard lock(m_mutex);
        m_signalled = true;
        // Woken under the mutex, which Leave needs too, so a thread cannot finish its wait and go
        // while its pointer is in use. An auto-reset object wakes them all as well: the first to
        // call Take ends its wait, the others sleep on.
        for (Thread* thread : m_waiting) thread->Wake();
    }
    void Reset() {
        std::lock_guard lock(m_mutex);
        m_signalled = false;
    }
    // True when it is signalled; one that resets itself is not any more then.
    bool Take() {
        std::lock_guard lock(m_mutex);
        const bool signalled = m_signalled;
        // Test and reset share one lock, so one signal of an auto-reset object ends one wait, even
        // when several threads test at once.
        if (!m_manualReset) m_signalled = false;
        return signalled;
    }
    void Join(Thread& thread) {
        std::lock_guard lock(m_mutex);
        m_waiting.push_back(&thread);
    }
    void Leave(Thread& thread) {
        std::lock_guard lock(m_mutex);
        // Takes out one entry, so an outer wait of the same thread on the same object stays
        // listed. The entry must exist: Waiting pairs each Leave with a Join.
        m_waiting.erase(std::find(m_waiting.begin(), m_waiting.end(), &thread));
    }

private:
    const bool m_manualReset;
    std::mutex m_mutex;
    bool m_signalled;
    std::vector<Thread*> m_waiting;  // once for each wait, so nested ones count
};

class Event final : public Waitable {
    using Waitable::Waitable;
};

class ThreadEnd final : public Waitable {
public:
    // Manual-reset, so a wait on an ended thread succeeds however late it comes.
    ThreadEnd() : Waitable(true, false) {}
};

// Has the thread woken by the object for as long as it waits.
class Waiting {
public:
    Waiting(std::shared_ptr<Waitable> object, Thread& thread)
        : m_object(std::move(object)), m_thread(thread) {
        m_object->Join(m_thread);
    }
    ~Waiting() { m_object->Leave(m_thread); }
    Waiting(const Waiting&) = delete;
    Waiting& operator=(const Waiting&) = delete;

    // More than a question: true uses up the signal of an auto-reset object, so the caller has to
    // end its wait on it.
    bool Ended() const { return m_object->Take(); }

private:
    const std::shared_ptr<Waitable> m_object;
    Thread& m_thread;
};

// What a new thread finds.
struct Start {
    LPTHREAD_START_ROUTINE routine;
    LPVOID parameter;
    std::shared_ptr<Thread> thread;
    // Shared with the handle, so the end can still be signalled after the handle was closed.
    std::shared_ptr<ThreadEnd> end;
};

void* RunThread(void* argument) {
    const std::unique_ptr<Start> start(static_cast<Start*>(argument));
    Thread::Adopt(start->thread);
    start->thread->AtEnd([end = start->end] { end->Set(); });
    start->routine(start->parameter);
    return nullptr;
}

#ifdef __SANITIZE_ADDRESS__
// The leak check at the program's end breaks off when a thread is just going.
struct LastThreads {
    ~LastThreads() {
        constexpr int kPatience = 200;  // times 10 ms
        const auto areLeft = [] {
            const std::filesystem::directory_iterator threads("/proc/self/task");
            return std::distance(begin(threads), end(threads)) > 1;
        };
        // Each pass lists the directory anew, and the calling thread is in it too. Gives up after
        // 200 times 10 ms, 2 seconds.
        for (int n = 0; n < kPatience && areLeft(); ++n)
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
} lastThreads;
#endif

}  // namespace

// --- Events and threads -----------------------------------------------------------------------------------

HANDLE CreateEvent(void*, BOOL manualReset, BOOL initialState, LPCSTR) {
    return OpenHandle(std::make_shared<Event>(manualReset, initialState));
}

BOOL SetEvent(HANDLE handle) {
    const auto event = ObjectOfHandle<Event>(handle);
    if (event) event->Set();
    return event != nullptr;
}

BOOL ResetEvent(HANDLE handle) {
    const auto event = ObjectOfHandle<Event>(handle);
    if (event) event->Reset();
    return event != nullptr;
}

HANDLE CreateThread(void*, std::size_t stackSize, LPTHREAD_START_ROUTINE routine, LPVOID parameter,
                    DWORD flags, DWORD* id) {
    if (!routine || flags != 0) {
        SetLastError(ERROR_INVALID_PARAMETER);
        return nullptr;
    }
    auto start =
        std::make_unique<Start>(Start{routine, parameter, Thread::Create(), std::make_shared<ThreadEnd>()});
    const HANDLE handle = OpenHandle(start->end);
    // Written before the thread starts, so its routine can already read it there.
    if (id) *id = start->thread->Id();

    pthread_attr_t attributes;
    pthread_attr_init(&attributes);
    pthread_attr_setdetachstate(&attributes, PTHREAD_CREATE_DETACHED);
    if (stackSize) pthread_attr_setstacksize(&attributes, stackSize);
    pthread_t thread;
    const bool started = handle && pthread_create(&thread, &attributes, &RunThread, start.get()) == 0;
    pthread_attr_destroy(&attributes);
    if (started) {
        // RunThread deletes the Start and may have done so by now, so nothing behind this pointer
        // can be used any more.
        start.release();  // the thread's now
        return handle;
    }
    start->thread->End();
    if (handle) CloseHandle(handle);
    SetLastError(ERROR_NOT_ENOUGH_MEMORY);
    return nullptr;
}

DWORD GetCurrentThreadId() {
    return Thread::Current().Id();
}

// --- Waits ------------------------------------------------------------------------------------------------

DWORD WaitForSingleObject(HANDLE handle, DWORD milliseconds) {
    auto object = ObjectOfHandle<Waitable>(handle);
    if (!object) return WAIT_FAILED;
    Thread& thread = Thread::Current();
    const Waiting waiting(std::move(object), thread);
    const auto ended = [&] { return waiting.Ended(); };
    return thread.WaitUntil(TimeAfter(milliseconds), Serve::Nothing, ended) ? WAIT_OBJECT_0 : WAIT_TIMEOUT;
}

void Sleep(DWORD milliseconds) {
    // The condition never holds, so a wake only sends the loop round again and the time alone ends
    // it.
    Thread::Current().WaitUntil(TimeAfter(milliseconds), Serve::Nothing, [] { return false; });
}

HRESULT CoWaitForMultipleHandles(DWORD, DWORD milliseconds, ULONG count, const HANDLE* handles,
                                 DWORD* index) {
    Thread& thread = Thread::Current();
    // A Waiting can be neither copied nor moved; a deque builds it in place and leaves it there as
    // it grows.
    std::deque<Waiting> waiting;
    for (ULONG i = 0; i < count; ++i) {
        auto object = ObjectOfHandle<Waitable>(handles[i]);
        if (!object) return E_INVALIDARG;
        waiting.emplace_back(std::move(object), thread);
    }
    // The counter is `*index` itself, so it names the handle that ended the wait. Later handles
    // are not tested: with 1 and 2 both signalled the answer is 1, and 2 keeps its signal.
    const auto ended = [&] {
        for (*index = 0; *index < count; ++*index)
            if (waiting[*index].Ended()) return true;
        return false;
    };
    return thread.WaitUntil(TimeAfter(milliseconds), Serve::Calls, ended) ? S_OK : RPC_S_CALLPENDING;
}

DWORD GetServingDepth() {
    return Thread::Current().Depth();
}

bool WaitWithMessagePump(HANDLE handle, DWORD milliseconds) {
    auto object = ObjectOfHandle<Waitable>(handle);
    if (!object) return false;
    Thread& thread = Thread::Current();
    const Waiting waiting(std::move(object), thread);

    // With 500 ms `limit` lies at 500 and `last` at 1000; with 0 they lie at 0 and 10.
    const auto limit = TimeAfter(milliseconds);
    // A wait without time still serves what is queued, but not for ever.
    const auto last =
        milliseconds == INFINITE ? limit : limit + std::chrono::milliseconds(std::max(milliseconds, 10u));
    auto until = limit;
    for (;;) {
        if (waiting.Ended()) return true;
        if (PlatformClock::now() < last && thread.ServeOne(Serve::Everything)) {
            // Of 500 ms: something served at 300 moves the end to 800. Served at 600, past
            // `limit`, it puts the end back to 500, so the wait is over as soon as nothing is left
            // to serve.
            until = PlatformClock::now() < limit ? TimeAfter(milliseconds) : limit;
            continue;
        }
        if (PlatformClock::now() >= until) return false;
        thread.Rest(until, Serve::Everything);
    }
}

DWORD MsgWaitForMultipleObjectsEx(DWORD count, const HANDLE* handles, DWORD milliseconds, DWORD wakeMask,
                                  DWORD) {
    if (wakeMask != QS_ALLINPUT) {
        SetLastError(ERROR_INVALID_PARAMETER);
        return WAIT_FAILED;
    }
    Thread& thread = Thread::Current();
    std::deque<Waiting> waiting;
    for (DWORD i = 0; i < count; ++i) {
        auto object = ObjectOfHandle<Waitable>(handles[i]);
        if (!object) return WAIT_FAILED;
        waiting.emplace_back(std::move(object), thread);
    }
    const auto until = TimeAfter(milliseconds);
    for (;;) {
        // Handles go before input when both are there. Of two handles the second answers 1, and
        // input answers 2.
        for (DWORD i = 0; i < count; ++i)
            if (waiting[i].Ended()) return WAIT_OBJECT_0 + i;
        if (thread.HasInput()) return WAIT_OBJECT_0 + count;
        if (PlatformClock::now() >= until) return WAIT_TIMEOUT;
        // Nothing is served here; `Everything` makes a timer that falls due end the sleep, so that
        // HasInput is asked again.
        thread.Rest(until, Serve::Everything);
    }
}

DWORD MsgWaitForMultipleObjects(DWORD count, const HANDLE* handles, BOOL waitAll, DWORD milliseconds,
                                DWORD wakeMask) {
    if (waitAll && count > 1) {
        SetLastError(ERROR_INVALID_PARAMETER);
        return WAIT_FAILED;
    }
    return MsgWaitForMultipleObjectsEx(count, handles, milliseconds, wakeMask, MWMO_INPUTAVAILABLE);
}
