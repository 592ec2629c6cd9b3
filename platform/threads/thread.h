#pragma once

// What the platform keeps for each thread: its queue of calls and messages, its timers, and the one place
// where it waits. For the sources of threads/ and com/ only.

#include <atomic>
#include <deque>
#include <functional>
#include <vector>

#include "platform/threads/messages.h"
#include "platform/threads/waiter.h"

// Something another thread wants to have run on this one. Exactly one of the two is called, once; it may
// destroy the object.
class Incoming {
public:
    virtual void Run() = 0;     // on the thread it was sent to
    virtual void Refuse() = 0;  // the thread takes no more calls

protected:
    ~Incoming() = default;

private:
    friend class Thread;
    Incoming* m_next = nullptr;
};

// What the windows of a thread bring to its message loop.
class ThreadWindows {
public:
    // Input becomes a message only when it is fetched: a key belongs to the window that has the focus by
    // then.
    virtual bool NextInput(MSG& message, bool remove) = 0;
    virtual BOOL Translate(const MSG& message) = 0;
    virtual LRESULT Dispatch(const MSG& message) = 0;

protected:
    ~ThreadWindows() = default;
};

// What a waiting thread lets in.
enum class Serve { Nothing, Calls, Everything };

class Thread : public std::enable_shared_from_this<Thread> {
public:
    static Thread& Current();
    static std::shared_ptr<Thread> Find(DWORD id);  // null once it has ended
    static std::vector<std::shared_ptr<Thread>> All();

    // For CreateThread: the state exists before the thread runs, which then adopts it.
    static std::shared_ptr<Thread> Create();
    static void Adopt(const std::shared_ptr<Thread>& thread);

    DWORD Id() const { return m_id; }

    // --- from any thread ---
    void Wake();
    void Send(Incoming& call);  // calls run in the order in which they were sent
    bool Post(const MSG& message);
    bool Blocked() const { return m_blocked; }

    // --- on the thread itself ---
    void AcceptCalls(bool accept);  // ending it refuses what is queued
    bool ServeCall();               // false: none was waiting
    void ServeCalls();              // those that are waiting now
    bool ServeOne(Serve serve);     // a call, a window's message, a due timer; false: nothing to do
    // Stands around whatever is served, so that Depth tells how much of it is nested.
    class Serving {
    public:
        explicit Serving(Thread& thread) : m_thread(thread) { ++m_thread.m_depth; }
        Serving(const Serving&) = delete;
        Serving& operator=(const Serving&) = delete;
        ~Serving() { --m_thread.m_depth; }

    private:
        Thread& m_thread;
    };
    DWORD Depth() const { return m_depth; }

    // Takes or looks at the next message, input or due timer.
    bool NextMessage(MSG& message, HWND window, UINT first, UINT last, bool remove);
    bool HasInput();

    void SetWindows(ThreadWindows* windows) { m_windows = windows; }  // null: it has none
    ThreadWindows* Windows() const { return m_windows; }
    void AddFilter(MessageFilter& filter, bool first);
    void RemoveFilter(MessageFilter& filter);
    bool Filter(MSG& message);

    UINT_PTR AddTimer(UINT milliseconds, TIMERPROC procedure);
    bool RemoveTimer(UINT_PTR id);
    void RunTimer(UINT_PTR id);  // nothing when it has been removed
    PlatformClock::time_point NextTimer() const;

    // Sleeps until somebody wakes the thread, or `until`, or a timer is due that it would serve.
    void Rest(PlatformClock::time_point until, Serve serve);
    // Serves until `done` holds: true, or until the time is over: false.
    template <class Done>
    bool WaitUntil(PlatformClock::time_point until, Serve serve, Done done) {
        while (!done()) {
            if (ServeOne(serve)) continue;
            if (PlatformClock::now() >= until) return false;
            Rest(until, serve);
        }
        return true;
    }

    void SetWaiter(std::shared_ptr<ThreadWaiter> waiter);
    // Runs when the thread has left everything else behind.
    void AtEnd(std::function<void()> last) { m_last = std::move(last); }
    void End();

private:
    struct Timer {
        UINT_PTR id;
        PlatformClock::duration interval;
        PlatformClock::time_point due;
        TIMERPROC procedure;
    };

    explicit Thread(DWORD id);
    std::shared_ptr<ThreadWaiter> Waiter();
    bool NextForWindow(MSG& message);  // leaves what belongs to the thread
    bool NextTimerMessage(MSG& message, bool remove);
    Timer* DueTimer();
    static void Rearm(Timer& timer);

    const DWORD m_id;
    std::mutex m_mutex;  // guards the members up to the next blank line
    std::shared_ptr<ThreadWaiter> m_waiter;
    Incoming* m_firstCall = nullptr;
    Incoming* m_lastCall = nullptr;
    std::uint64_t m_sentCalls = 0;
    std::uint64_t m_servedCalls = 0;
    bool m_acceptsCalls = false;
    bool m_ended = false;
    std::deque<MSG> m_messages;

    std::vector<Timer> m_timers;  // touched by the thread alone, as what follows
    ThreadWindows* m_windows = nullptr;
    std::vector<MessageFilter*> m_filters;
    std::function<void()> m_last;
    DWORD m_depth = 0;
    std::atomic<bool> m_blocked = false;
};

// The end of a wait that takes milliseconds; never for INFINITE.
PlatformClock::time_point TimeAfter(DWORD milliseconds);
