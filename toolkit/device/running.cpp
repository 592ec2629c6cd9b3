// What runs in the device until somebody ends it, and that it does end.

#include <algorithm>

#include "toolkit/include/EDD/EDD_Functions.h"
#include "toolkit/include/TableDevice.h"
#include "toolkit/include/TextIds.h"
#include "toolkit/include/ToolkitMessages.h"
#include "toolkit/include/interfaces/Communication.h"

// --- For those who begin something ----------------------------------------------------------------------

std::vector<RunningInDevice::End> RunningInDevice::EndOf(std::initializer_list<tables::Request> rows) {
    std::vector<End> end;
    for (const tables::Request& row : rows) end.push_back({row.command, row.data});
    return end;
}

CommandOutcome BeginInDevice(IUnknown* dtm, const RunningInDevice& running, const BeginCommand& begin) {
    const CComQIPtr<IDtmRunning> memory(dtm);
    return memory ? memory->Begin(running, begin) : CommandOutcome();
}

bool RunWhileShown(IqoFdtParameterHandler4* dtm, const RunningInDevice& running, const BeginCommand& begin) {
    const CommandOutcome begun = BeginInDevice(dtm, running, begin);
    const bool runs = !TextOfWhatRuns(dtm).empty();  // unless the page was left meanwhile
    if (begun && runs) ShowUserMessageText(dtm, CComBSTR(running.text));
    const bool ended = EndWhatRuns(dtm);
    if (begun.kind == CommandOutcome::Refused || (!begun && ended)) ShowUserMessage(dtm, kTransactionFailed);
    return begun && ended;
}

bool EndWhatRuns(IqoFdtParameterHandler4* dtm) {
    const CComQIPtr<IDtmRunning> memory(dtm);
    if (!memory) return true;
    CComBSTR text;
    const bool ended = memory->EndAll(&text) == S_OK;
    if (text.Length()) ShowUserMessageText(dtm, text);
    return ended;
}

std::u16string TextOfWhatRuns(IUnknown* dtm) {
    const CComQIPtr<IDtmRunning> memory(dtm);
    CComBSTR text;
    if (memory) memory->Describe(&text);
    return std::u16string(text.View());
}

// --- The DTM object -------------------------------------------------------------------------------------

struct TableDevice::Running {
    const ULONG id;
    const RunningInDevice function;
    // Until it has ended, or could not be ended on this connection and the user knows.
    std::shared_ptr<OnlineHold> hold;
};

CommandOutcome TableDevice::Begin(const RunningInDevice& running, const BeginCommand& begin) {
    const CComPtr<IUnknown> alive(GetControllingUnknown());
    const auto remember = [&] {
        m_running.push_back(std::make_shared<Running>(
            Running{++m_lastRunning, running, std::make_shared<OnlineHold>(*this)}));
        return m_running.back();
    };
    const RunningPtr begun = remember();
    const CommandOutcome outcome = begin();
    if (outcome.kind == CommandOutcome::Refused)
        ForgetRunning([&](const Running& each) { return each.id == begun->id; });
    if (outcome && !std::ranges::count(m_running, begun)) {
        // Somebody has ended it meanwhile; nobody knows which command came first.
        remember();
        EndWithoutPage(m_lastRunning);
    }
    return outcome;
}

HRESULT TableDevice::OnDeviceRestarted() {
    ForgetRunning([](const Running&) { return true; });
    return S_OK;
}

// Letting go of the device calls others: the list must be whole then.
void TableDevice::ForgetRunning(const std::function<bool(const Running&)>& isForgotten) {
    const std::vector<RunningPtr> held = m_running;
    std::erase_if(m_running, [&](const RunningPtr& each) { return isForgotten(*each); });
}

HRESULT TableDevice::EndAll(BSTR* text) {
    const HRESULT result = EndRunning(m_lastRunning, text);
    ConnectForWhatRuns();
    return result;
}

HRESULT TableDevice::EndRunning(ULONG last, BSTR* text) {
    if (!text) return E_POINTER;
    const CComPtr<IUnknown> alive(GetControllingUnknown());
    return Guarded([&] {
        std::vector<RunningPtr> running = m_running;  // what is begun meanwhile goes on
        std::erase_if(running, [&](const RunningPtr& each) { return each->id > last; });
        const auto hasEnded = [&](const RunningPtr& each) { return !std::ranges::count(m_running, each); };
        for (const RunningPtr& each : running) {
            for (int tries = each->hold ? 3 : 1; tries > 0 && !hasEnded(each); --tries) {
                const ULONG sent = m_lastRunning;
                if (!SendEnd(each->function.end)) continue;
                ForgetRunning([&](const Running& other) {
                    return other.id <= sent && other.function.end == each->function.end;
                });
            }
        }
        std::erase_if(running, hasEnded);
        const HRESULT result = running.empty() ? S_OK : S_FALSE;
        std::erase_if(running, [](const RunningPtr& each) { return !each->hold; });  // the user knows
        *text = TextOf(running).Detach();
        for (const RunningPtr& each : running) each->hold.reset();
        return result;
    });
}

// Past the parameters, which pages use for other things meanwhile; also while the DTM goes offline.
bool TableDevice::SendEnd(const std::vector<RunningInDevice::End>& end) {
    const bool isOurs = State() == dsGOINGOFFLINE ? m_check.HasPassed() : WaitForCheck();
    if (!isOurs) return false;
    CComPtr<IUnknown> connection;
    GetConnection(nullptr, &connection);
    const CComQIPtr<IqoFdtHartServiceInterface> line(connection);
    BYTE status = 0, code = 0;
    for (const auto& [command, data] : end) {
        CComBSTR answer, error;
        if (!line || line->Transaction(command, CComBSTR(data), &status, &code, &answer, &error) != S_OK)
            return false;
    }
    return code == 0 || code == CommandOutcome::kDoneWithWarning;
}

HRESULT TableDevice::Describe(BSTR* text) {
    if (!text) return E_POINTER;
    return Guarded([&] {
        *text = TextOf(m_running).Detach();
        return S_OK;
    });
}

CComBSTR TableDevice::TextOf(const std::vector<RunningPtr>& running) {
    constexpr LONG kMayStillRun = 8001;
    std::u16string names;
    for (const RunningPtr& each : running) {
        const bool isReplaced = running.back() != each && running.back()->function.end == each->function.end;
        if (isReplaced) continue;  // such as a current by the next one
        const std::u16string& text = each->function.text;
        names += (names.empty() ? u"" : u"\n") + text.substr(0, text.find(u'\n'));
    }
    return names.empty() ? CComBSTR()
                         : FillPlaceholder(GetToolkitMessage(GetControllingUnknown(), kMayStillRun), names);
}

// --- When the connection comes and goes -----------------------------------------------------------------

// Nobody waits for the user here.
void TableDevice::EndWithoutPage(ULONG last) {
    CComBSTR text;
    EndRunning(last, &text);
    if (text.Length()) ReportError("%ls", text.m_str);
}

// Something to end needs the device.
void TableDevice::HoldForWhatRuns() {
    for (const RunningPtr& each : std::vector(m_running))
        if (!each->hold) each->hold = std::make_shared<OnlineHold>(*this);
}

// The line may be there again. What runs ends with the check of the device (CheckDevice).
void TableDevice::ConnectForWhatRuns() {
    if (!m_running.empty() && State() == dsCOMMUNICATIONSET)
        SendThreadEvent(ETM_GO_ONLINE, CComVariant(DWORD{0}));
}

// The frame waits a moment for its line.
void TableDevice::EndBeforeRelease() {
    constexpr DWORD kLongest = 4000;  // ms
    ConnectForWhatRuns();
    if (!m_running.empty() && State() == dsGOINGONLINE) WaitWhileStateChanges(kLongest);
    if (!m_running.empty()) WaitForCheck();
}

// Nothing new can begin now, and the device can still be reached.
HRESULT TableDevice::GoOffline(VARIANT_BOOL* done) {
    EndWithoutPage(m_lastRunning);
    return CqoFDT_GenericCommClientImpl::GoOffline(done);
}
