/*
 * Keeps the state of each thread: the calls sent to it, its posted messages, timers, filters and
 * the waiter on which it rests. Other threads add a call or message under m_mutex and then wake
 * it; the thread takes them out one at a time and runs them without the lock. Rest tells the fast
 * clock when the thread sleeps and works, so that test time does not outrun it. The timer and
 * filter lists are used without a lock, so only their own thread may touch them.
 */
#include "platform/threads/thread.h"

#include <algorithm>
#include <condition_variable>
#include <map>
#include <utility>

#include "platform/threads/checks.h"
#include "platform/threads/fast_clock.h"

namespace {

// Every thread starts with this one.
class ConditionWaiter final : public ThreadWaiter {
public:
    // A wake that came before the wait is kept in m_woken and ends it at once. The loop also
    // catches spurious wake-ups, and asks RealTime again each round because the clock's speed may
    // have changed.
    void Wait(PlatformClock::time_point until, bool) override {
        std::unique_lock lock(m_mutex);
        while (!m_woken && PlatformClock::now() < until) {
            if (until == PlatformClock::time_point::max())
                m_condition.wait(lock);
            else
                m_condition.wait_until(lock, PlatformClock::RealTime(until));
        }
        m_woken = false;
    }
    void Wake() override {
        {
            std::lock_guard lock(m_mutex);
            // Wakes don't add up: three before a wait end only that one, so whoever wakes up must
            // look for all the work there is.
            if (m_woken) return;
            m_woken = true;
        }
        m_condition.notify_one();
    }

private:
    std::mutex m_mutex;
    std::condition_variable m_condition;
    bool m_woken = false;
};

// Never destroyed: threads may run their last lines while the program ends.
struct Threads {
    std::mutex mutex;
    DWORD lastId = 0;
    std::map<DWORD, std::weak_ptr<Thread>> byId;
};
Threads& AllThreads() {
    static Threads& threads = *new Threads;
    return threads;
}

thread_local Thread* current = nullptr;
thread_local bool ending = false;

// The first thread-local object that a thread makes, so the last to go.
struct CurrentThread {
    std::shared_ptr<Thread> thread;
    ~CurrentThread() {
        // Set before End runs: code that asks for Current from here on gets a new state, which
        // must not be stored in this object while it is being destroyed.
        ending = true;
        current = nullptr;
        if (thread) thread->End();
    }
};
thread_local CurrentThread owner;

constexpr UINT kShortestTimer = 10;  // milliseconds

}  // namespace

ThreadWaiter::~ThreadWaiter() = default;

Thread::Thread(DWORD id) : m_id(id), m_waiter(std::make_shared<ConditionWaiter>()) {}

std::shared_ptr<Thread> Thread::Create() {
    Threads& all = AllThreads();
    std::lock_guard lock(all.mutex);
    std::shared_ptr<Thread> thread(new Thread(all.lastId + 1));
    all.byId[thread->m_id] = thread;
    ++all.lastId;
    fast_clock::Works(*thread);
    return thread;
}

void Thread::Adopt(const std::shared_ptr<Thread>& thread) {
    current = thread.get();
    // Static objects that end after the thread's own ones may still need a state; nobody is left to free it.
    if (ending)
        new std::shared_ptr<Thread>(thread);
    else
        owner.thread = thread;
}

Thread& Thread::Current() {
    if (!current) Adopt(Create());
    return *current;
}

std::shared_ptr<Thread> Thread::Find(DWORD id) {
    Threads& all = AllThreads();
    std::lock_guard lock(all.mutex);
    const auto found = all.byId.find(id);
    // Null also when the entry is still there but the state is already gone, as the table holds
    // only weak references.
    return found == all.byId.end() ? nullptr : found->second.lock();
}

std::vector<std::shared_ptr<Thread>> Thread::All() {
    std::vector<std::shared_ptr<Thread>> threads;
    Threads& all = AllThreads();
    std::lock_guard lock(all.mutex);
    for (const auto& [id, thread] : all.byId)
        if (auto alive = thread.lock()) threads.push_back(std::move(alive));
    return threads;
}

void Thread::End() {
    // Waiting callers are refused first, so none waits for a thread that is gone. Then posting is
    // closed, the id vanishes from the table and the clock forgets the thread, which would
    // otherwise count as working and hold time back. m_last runs after all that.
    AcceptCalls(false);
    {
        std::lock_guard lock(m_mutex);
        m_ended = true;
    }
    {
        Threads& all = AllThreads();
        std::lock_guard lock(all.mutex);
        all.byId.erase(m_id);
    }
    fast_clock::HasEnded(*this);
    if (m_last) m_last();
}

// --- Waking and resting ---------------------------------------------------------------------------------

std::shared_ptr<ThreadWaiter> Thread::Waiter() {
    // The copy keeps the waiter alive while it is used without the lock, even if SetWaiter
    // replaces it meanwhile.
    std::lock_guard lock(m_mutex);
    return m_waiter;
}

void Thread::Wake() {
    // Told to the clock first, so that the thread counts as working before it gets its turn and
    // fast time doesn't run on in between.
    fast_clock::IsWoken(*this);
    Waiter()->Wake();
}

void Thread::SetWaiter(std::shared_ptr<ThreadWaiter> waiter) {
    if (!waiter) waiter = std::make_shared<ConditionWaiter>();
    {
        std::lock_guard lock(m_mutex);
        m_waiter = std::move(waiter);
    }
    Wake();  // what came in meanwhile may have woken the old one
}

void Thread::Rest(PlatformClock::time_point until, Serve serve) {
    // Only a rest that serves everything can run timers, so only it ends early for one: with
    // `until` in 500 ms and a timer due in 200 ms, it rests for 200.
    if (serve == Serve::Everything) until = std::min(until, NextTimer());
    const auto waiter = Waiter();
    m_blocked = serve == Serve::Nothing;
    // A Wake between this line and the wait is not lost, because the waiter remembers it.
    fast_clock::Rests(*this, until);
    waiter->Wait(until, serve == Serve::Everything);
    fast_clock::Works(*this);
    m_blocked = false;
}

// --- Calls ----------------------------------------------------------------------------------------------

void Thread::Send(Incoming& call) {
    {
        std::unique_lock lock(m_mutex);
        if (!m_acceptsCalls) {
            // Refuse is foreign code, so it runs without the lock, as Run does in ServeCall.
            lock.unlock();
            call.Refuse();
            return;
        }
        (m_lastCall ? m_lastCall->m_next : m_firstCall) = &call;
        m_lastCall = &call;
        // With m_servedCalls this tells ServeCalls how far to go.
        ++m_sentCalls;
    }
    Wake();
}

// Refuses whatever is waiting, even when `accept` is true. The whole list is detached under the
// lock, and each successor is read before Refuse, after which a call may no longer exist.
void Thread::AcceptCalls(bool accept) {
    Incoming* refused;
    {
        std::lock_guard lock(m_mutex);
        m_acceptsCalls = accept;
        refused = std::exchange(m_firstCall, nullptr);
        m_lastCall = nullptr;
        // Refused calls count as served: with 5 sent and 3 served, a ServeCalls further up the
        // stack would otherwise still expect 2.
        m_servedCalls = m_sentCalls;
    }
    while (refused) std::exchange(refused, refused->m_next)->Refuse();
}

bool Thread::ServeCall() {
    Incoming* call;
    {
        std::lock_guard lock(m_mutex);
        call = m_firstCall;
        if (!call) return false;
        // Unlinked and counted before it runs, so that a call which serves others itself goes on
        // with the next one. After Run the call is not touched again.
        m_firstCall = call->m_next;
        if (!m_firstCall) m_lastCall = nullptr;
        ++m_servedCalls;
    }
    const Serving serving(*this);
    call->Run();
    return true;
}

void Thread::ServeCalls() {
    std::uint64_t last;
    {
        std::lock_guard lock(m_mutex);
        // Only calls sent up to now are served, so callers that keep sending can't hold the thread
        // here. With 7 sent and 5 served it runs two, including any that a nested wait takes.
        last = m_sentCalls;
    }
    const auto more = [&] {
        std::lock_guard lock(m_mutex);
        return m_servedCalls < last;
    };
    while (more() && ServeCall()) {
    }
}

// Does one piece of work at most, calls before messages, and answers whether there was any.
bool Thread::ServeOne(Serve serve) {
    if (serve == Serve::Nothing) return false;
    if (ServeCall()) return true;
    if (serve == Serve::Calls) return false;
    MSG message;
    if (!NextForWindow(message)) return false;
    HandleMessage(message);
    return true;
}

// --- Messages and timers --------------------------------------------------------------------------------

bool Thread::Post(const MSG& message) {
    {
        std::lock_guard lock(m_mutex);
        // Checked under the mutex under which End sets it, so nothing joins the queue of an ended
        // thread.
        if (m_ended) return false;
        m_messages.push_back(message);
    }
    Wake();
    return true;
}

bool Thread::HasInput() {
    MSG input;
    // Looks at the input without taking it, and before the lock, so m_windows is not called while
    // the mutex is held.
    if (DueTimer() || (m_windows && m_windows->NextInput(input, false))) return true;
    std::lock_guard lock(m_mutex);
    return m_firstCall || !m_messages.empty();
}

bool Thread::NextMessage(MSG& message, HWND window, UINT first, UINT last, bool remove) {
    const bool all = first == 0 && last == 0;
    const auto fits = [&](UINT number) { return all || (number >= first && number <= last); };
    {
        std::lock_guard lock(m_mutex);
        const auto found = std::find_if(m_messages.begin(), m_messages.end(), [&](const MSG& one) {
            // WM_QUIT passes both the window and the number filter, so a loop that asks for little
            // still learns of it.
            return one.message == WM_QUIT || ((!window || one.hwnd == window) && fits(one.message));
        });
        if (found != m_messages.end()) {
            message = *found;
            if (remove) m_messages.erase(found);
            return true;
        }
    }
    // What follows is not for a given window: timers have none, and input is asked for only
    // without any filter.
    if (window) return false;
    if (all && m_windows && m_windows->NextInput(message, remove)) return true;
    return fits(WM_TIMER) && NextTimerMessage(message, remove);
}

bool Thread::NextForWindow(MSG& message) {
    {
        std::lock_guard lock(m_mutex);
        // Messages without a window, a posted WM_QUIT among them, stay in the queue, so that a
        // wait which serves doesn't take them from the thread's own loop.
        const auto found =
            std::ranges::find_if(m_messages, [](const MSG& one) { return one.hwnd != nullptr; });
        if (found != m_messages.end()) {
            message = *found;
            m_messages.erase(found);
            return true;
        }
    }
    return (m_windows && m_windows->NextInput(message, true)) || NextTimerMessage(message, true);
}

bool Thread::NextTimerMessage(MSG& message, bool remove) {
    Timer* timer = DueTimer();
    if (!timer) return false;
    message = {.message = WM_TIMER,
               .wParam = timer->id,
               .lParam = reinterpret_cast<LPARAM>(timer->procedure),
               .time = GetTickCount()};
    // A timer that was only looked at stays due, and the next look finds it again.
    if (remove) Rearm(*timer);
    return true;
}

void Thread::AddFilter(MessageFilter& filter, bool first) {
    m_filters.insert(first ? m_filters.begin() : m_filters.end(), &filter);
}

void Thread::RemoveFilter(MessageFilter& filter) {
    std::erase(m_filters, &filter);
}

bool Thread::Filter(MSG& message) {
    // Goes over a copy, since a filter may add or remove others while it runs. One that is added
    // meanwhile first sees the next message.
    for (const auto filters = m_filters; MessageFilter * filter : filters) {
        // One of them may have ended another.
        if (std::ranges::find(m_filters, filter) == m_filters.end()) continue;
        if (filter->PreTranslateMessage(message)) return true;
    }
    return false;
}

UINT_PTR Thread::AddTimer(UINT milliseconds, TIMERPROC procedure) {
    // Shared by all threads, which makes the ids unique in the process; the first is 1, as 0 means
    // failure in SetTimer.
    static std::atomic<UINT_PTR> lastId = 0;
    // An interval of 0 becomes 10 ms, so a timer can't be due again at once and keep ServeThread
    // from ending.
    const auto interval = std::chrono::milliseconds(std::max(milliseconds, kShortestTimer));
    m_timers.push_back({++lastId, interval, PlatformClock::now() + interval, procedure});
    return m_timers.back().id;
}

bool Thread::RemoveTimer(UINT_PTR id) {
    return std::erase_if(m_timers, [&](const Timer& timer) { return timer.id == id; }) != 0;
}

void Thread::RunTimer(UINT_PTR id) {
    const auto timer =
        std::find_if(m_timers.begin(), m_timers.end(), [&](const Timer& one) { return one.id == id; });
    if (timer == m_timers.end() || !timer->procedure) return;
    timer->procedure(nullptr, WM_TIMER, id, GetTickCount());  // may change the list
}

// The one that has been due for longest.
Thread::Timer* Thread::DueTimer() {
    const auto next = std::min_element(m_timers.begin(), m_timers.end(),
                                       [](const Timer& a, const Timer& b) { return a.due < b.due; });
    // The pointer leads into m_timers and is good only until a timer is added or removed.
    return next != m_timers.end() && next->due <= PlatformClock::now() ? &*next : nullptr;
}

// Keeps the rhythm, but ticks that were missed are gone.
void Thread::Rearm(Timer& timer) {
    const auto now = PlatformClock::now();
    timer.due += timer.interval;
    // With an interval of 100, a tick due at 1000 and taken at 1030 is next due at 1100. Taken at
    // 1250, it is due at 1350, and the ticks of 1100 and 1200 are dropped.
    if (timer.due <= now) timer.due = now + timer.interval;
}

PlatformClock::time_point Thread::NextTimer() const {
    // Stays at max without timers, which a rest takes as no time limit.
    auto next = PlatformClock::time_point::max();
    for (const Timer& timer : m_timers) next = std::min(next, timer.due);
    return next;
}
