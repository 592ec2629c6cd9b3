#pragma once

// Lets the thread of the windows wait in Qt's event loop.

#include <QTimer>
#include <condition_variable>
#include <functional>

#include "platform/threads/waiter.h"

class QAbstractEventDispatcher;

class QtWaiter final : public ThreadWaiter {
public:
    // `show` runs before events are turned, and again after each of them: never inside one.
    explicit QtWaiter(std::function<void()> show);

    // Qt's events are turned at least once in each wait that serves, so a busy thread still shows itself.
    void Wait(PlatformClock::time_point until, bool serving) override;
    void Wake() override;

    // Other threads may still know this waiter when Qt has ended.
    void Close();

private:
    bool TakeWoken();
    void WaitAlone(PlatformClock::time_point until);

    const std::function<void()> m_show;
    QTimer m_timer;  // only ends a wait
    std::mutex m_mutex;
    std::condition_variable m_condition;
    bool m_woken = false;
    QAbstractEventDispatcher* m_events;
};
