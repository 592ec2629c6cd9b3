/*
 * Repeats what is refused for now, and serves the frame between attempts until it works or nothing
 * moves any more. Signs of life are new transcript entries and requests that a channel still
 * awaits. Closing a user interface is one such attempt; what the DTM transfers afterwards is
 * waited for separately, and `mayTransfer` tells whether there is anything to wait for.
 */
#include "frame/windows/Patience.h"

#include <algorithm>
#include <chrono>

#include "frame/Frame.h"

namespace {

using std::chrono::steady_clock;

constexpr std::chrono::seconds kQuiet{1}, kLongest{60};  // for people, whatever the speed of the clock
constexpr DWORD kPause = 50;                             // milliseconds

bool IsLineBusy(const Frame& frame) {
    return std::ranges::any_of(frame.Instances(),
                               [](const auto& instance) { return !instance->channel->Awaited().empty(); });
}

// One that refuses without a question still works.
void Close(Frame& frame, HWND host) {
    bool asked = false;
    WhenUsable(frame, [&] {
        const size_t start = frame.transcript->Count();
        if (frame.windows.Close(host)) return;
        asked = !frame.transcript->Find(start, "IFdtDialog.UserDialog").empty();
        // Returning without a throw ends the retries, so a person who has just answered a dialog
        // is not asked again 50 ms later. The refusal follows once WhenUsable is done.
        if (!asked) throw Refused("the user interface stays open");
    });
    if (asked) throw Refused("the user interface stays open");
}

}  // namespace

// Until the DTM has left its line alone for a moment, or the line the DTM for so long that no answer will
// come.
void WaitForClosed(Frame& frame, Instance& instance) {
    if (!instance.mayTransfer || !instance.HasCommunication()) return;
    constexpr std::chrono::milliseconds kMoment{500};
    constexpr DWORD kLongestAnswer = 10000;  // of the line, whose time the clock's speed changes
    const std::string answer = " " + instance.name + " IFdtCommunicationEvents";
    size_t seen = frame.transcript->Count();
    auto lastUse = steady_clock::now();
    DWORD lastAnswer = GetTickCount();
    while (steady_clock::now() - lastUse < kMoment && GetTickCount() - lastAnswer < kLongestAnswer) {
        frame.Serve(kPause);
        if (frame.cancelled) instance.Refuse("cancelled");
        // Each pass searches just the entries added since the one before.
        const size_t start = std::exchange(seen, frame.transcript->Count());
        const bool answered = !frame.transcript->Find(start, answer).empty();
        if (answered) lastAnswer = GetTickCount();
        // A pending request keeps the wait going but does not renew lastAnswer: a line that stays
        // silent ends it after 10000 ticks, a quiet one without requests after 500 ms.
        if (answered || !instance.channel->Awaited().empty()) lastUse = steady_clock::now();
    }
    instance.mayTransfer = false;
}

void WhenUsable(Frame& frame, const std::function<void()>& use) {
    const auto begin = steady_clock::now();
    auto lastNews = begin;
    for (size_t seen = frame.transcript->Count();;) {
        try {
            return use();
        } catch (const Refused& refused) {
            const auto now = steady_clock::now();
            // Entries that the attempt itself has written count as news too, so such retries can
            // go on until kLongest.
            if (std::exchange(seen, frame.transcript->Count()) != frame.transcript->Count() ||
                IsLineBusy(frame))
                lastNews = now;
            if (frame.cancelled || now - lastNews > kQuiet) throw;
            if (now - begin > kLongest) throw Refused(std::string(refused.what()) + ", for a minute now");
        }
        frame.Serve(kPause);
    }
}

void CloseShown(Frame& frame) {
    const HWND shown = frame.windows.main.ShownHost();
    if (!shown) throw Refused("no user interface is open");
    Close(frame, shown);
}

void CloseAllOf(Frame& frame, Instance& instance) {
    // HostsOf returns a list of its own, so closing may change the open ones meanwhile. A throw
    // leaves the rest open and skips the wait.
    for (const HWND host : frame.windows.HostsOf(instance)) Close(frame, host);
    WaitForClosed(frame, instance);
}
