/*
 * Keeps watch over a command for as long as its object lives. The constructor makes the object the
 * innermost of a chain and starts a timer, whose ticks go to the innermost one; the destructor
 * undoes this, so objects must end in the reverse order of their making. A tick comes only while
 * the thread handles messages. It passes on a cancel and, after two seconds without news in the
 * transcript, shows what is awaited.
 */
#include "frame/commands/RunningCommand.h"

#include "platform/threads/messages.h"

namespace {

using std::chrono::seconds;

constexpr UINT kInterval = 200;  // milliseconds
constexpr seconds kShownAfter{2};

RunningCommand* innermost = nullptr;

}  // namespace

RunningCommand::RunningCommand(Session& session) : m_session(session), m_outer(innermost) {
    innermost = this;
    // Only the outermost command clears the mark. An inner one would wipe out a cancel that is
    // meant for the whole nest.
    if (!m_outer) session.frame.cancelled = false;
    m_timer = SetTimer(nullptr, 0, kInterval, [](HWND, UINT, UINT_PTR, DWORD) {
        if (innermost) innermost->Look();  // a last one may come late
    });
}

RunningCommand::~RunningCommand() {
    KillTimer(nullptr, m_timer);
    m_session.frame.windows.ShowWaiting("");
    for (const auto& instance : m_session.frame.Instances()) instance->channel->Resume();
    m_session.frame.FollowLocale();
    innermost = m_outer;
}

void RunningCommand::Look() {
    if (m_session.cancelAsked && m_session.cancelAsked()) m_session.frame.Cancel();
    const auto now = std::chrono::steady_clock::now();
    const size_t events = m_session.frame.transcript->Count();
    if (std::exchange(m_events, events) != events) {
        if (now - m_quietSince >= kShownAfter) m_session.frame.windows.ShowWaiting("");
        m_quietSince = now;
    }
    const auto quiet = std::chrono::duration_cast<seconds>(now - m_quietSince);
    if (quiet < kShownAfter) return;
    std::string awaited = "waiting";
    // When several instances wait, the last in the list is named.
    for (const auto& instance : m_session.frame.Instances())
        if (!instance->channel->Awaited().empty())
            awaited = instance->name + " waits for " + instance->channel->Awaited();
    m_session.frame.windows.ShowWaiting(awaited + ", " + std::to_string(quiet.count()) +
                                        " s; Ctrl-C cancels");
}

void RunningCommand::TakeRest() const {
    constexpr DWORD kQuiet = 20, kLongest = 300;  // milliseconds
    m_session.frame.Serve();
    if (m_session.frame.transcript->Count() != m_session.newsFrom)
        m_session.frame.ServeUntilQuiet(kQuiet, kLongest);
}
