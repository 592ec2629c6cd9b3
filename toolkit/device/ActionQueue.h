#pragma once

// What needs the device online: pages that read their values, uploads and downloads. One runs after the
// other. Belongs to the frame's thread.

#include <algorithm>
#include <deque>
#include <memory>

#include "toolkit/include/OnlineHold.h"
#include "toolkit/include/ScopeExit.h"

struct OnlineAction {
    BYTE menu;          // a page's menu id, or an action of the DTM itself
    CComBSTR invokeId;  // of a transfer that the frame asked for
    CComBSTR request;
    std::shared_ptr<OnlineHold> hold;  // a transfer's, until the DTM thread begins it
    bool cancelled = false;
    bool released = false;  // the frame has taken its communication back meanwhile
};

class ActionQueue {
public:
    bool IsEmpty() const { return m_actions.empty(); }
    void Add(OnlineAction action) { m_actions.push_back(std::move(action)); }
    OnlineAction Take() {
        OnlineAction first = std::move(m_actions.front());
        m_actions.pop_front();
        return first;
    }
    void Clear() { m_actions.clear(); }
    bool HasTransfer() const {
        return std::ranges::any_of(m_actions,
                                   [](const OnlineAction& action) { return action.hold != nullptr; });
    }

    // A cancelled transfer stays, so that its end can be told. False when there is none with this id.
    bool Cancel(BSTR invokeId) {
        bool found = false;
        const auto cancel = [&](OnlineAction& action) {
            if (action.invokeId.Length() && action.invokeId.View() == ViewOf(invokeId))
                found = action.cancelled = true;
        };
        std::ranges::for_each(m_actions, cancel);
        if (m_running) cancel(*m_running);
        return found;
    }
    // The running one belongs to a communication that has ended.
    void ReleaseRunning() {
        if (m_running) m_running->released = true;
    }
    // The last one of this kind; false when there is none.
    bool Remove(BYTE menu, const CComBSTR& invokeId = {}) {
        const auto isThis = [&](const OnlineAction& action) {
            return action.menu == menu && action.invokeId.View() == invokeId.View();
        };
        const auto last = std::find_if(m_actions.rbegin(), m_actions.rend(), isThis);
        if (last == m_actions.rend()) return false;
        m_actions.erase(std::next(last).base());
        return true;
    }

    // Runs the next one, unless another one runs: calls that come in while it waits find it busy.
    template <class Run>
    void RunNext(Run run) {
        if (m_running || m_actions.empty()) return;
        OnlineAction action = Take();
        const ScopedValue running(m_running, &action);
        run(action);
    }
    bool IsBusy() const { return m_running != nullptr; }

private:
    std::deque<OnlineAction> m_actions;
    OnlineAction* m_running = nullptr;
};
