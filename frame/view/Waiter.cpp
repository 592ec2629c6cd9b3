/*
 * Lets a serving wait show the windows and turn Qt's events until Wake is called or the time has
 * come; other waits sleep on a condition variable. The flag m_woken, guarded by the mutex, carries
 * a wake from any thread to the next wait.
 */
#include "frame/view/Waiter.h"

#include <QAbstractEventDispatcher>
#include <QCoreApplication>

QtWaiter::QtWaiter(std::function<void()> show)
    : m_show(std::move(show)), m_events(QAbstractEventDispatcher::instance()) {
    m_timer.setSingleShot(true);
    m_timer.setTimerType(Qt::PreciseTimer);
}

void QtWaiter::Wait(PlatformClock::time_point until, bool serving) {
    if (!serving) return WaitAlone(until);
    for (;;) {
        m_show();
        const bool done = TakeWoken() || PlatformClock::now() >= until;
        if (!done && until != PlatformClock::time_point::max()) {
            const auto left = PlatformClock::RealTime(until) - std::chrono::steady_clock::now();
            // Rounded up, as a timer that fires early would make the loop spin. Longer waits are
            // cut to 1,000 seconds and simply go round again.
            m_timer.start(std::clamp(std::chrono::ceil<std::chrono::milliseconds>(left),
                                     std::chrono::milliseconds(0), std::chrono::milliseconds(1'000'000)));
        }
        // Events are turned even when the wait is over, but then without sleeping.
        QCoreApplication::processEvents(done ? QEventLoop::AllEvents : QEventLoop::WaitForMoreEvents);
        m_timer.stop();
        if (done) return;
    }
}

void QtWaiter::WaitAlone(PlatformClock::time_point until) {
    std::unique_lock lock(m_mutex);
    while (!m_woken && PlatformClock::now() < until) {
        if (until == PlatformClock::time_point::max())
            m_condition.wait(lock);
        else
            m_condition.wait_until(lock, PlatformClock::RealTime(until));
    }
    m_woken = false;
}

bool QtWaiter::TakeWoken() {
    std::lock_guard lock(m_mutex);
    return std::exchange(m_woken, false);
}

void QtWaiter::Wake() {
    std::lock_guard lock(m_mutex);
    // Several wakes before the next wait count as one.
    if (m_woken) return;
    m_woken = true;
    m_condition.notify_one();
    // Called under the lock, so Close cannot clear the dispatcher between the check and the call.
    if (m_events) m_events->wakeUp();
}

void QtWaiter::Close() {
    std::lock_guard lock(m_mutex);
    m_events = nullptr;
}
