#pragma once

// While a command runs, Ctrl-C cancels it, and the person at the terminal sees when it waits.

#include <chrono>

#include "frame/commands/Session.h"

class RunningCommand {
public:
    explicit RunningCommand(Session& session);
    ~RunningCommand();
    RunningCommand(const RunningCommand&) = delete;
    RunningCommand& operator=(const RunningCommand&) = delete;

    // What the DTM still has to tell of the command belongs to it, before the next one.
    void TakeRest() const;

private:
    void Look();

    Session& m_session;
    RunningCommand* const m_outer;  // commands run inside others: while a question waits, or from a file
    UINT_PTR m_timer = 0;
    size_t m_events = 0;
    std::chrono::steady_clock::time_point m_quietSince = std::chrono::steady_clock::now();
};
