// What the DTM does when its communication comes and goes, and the check of the device that answers.

#include <algorithm>

#include "toolkit/include/CommonParameters.h"
#include "toolkit/include/DtmEvents.h"
#include "toolkit/include/Measured.h"
#include "toolkit/include/ScopeExit.h"
#include "toolkit/include/TableDevice.h"
#include "toolkit/include/TextIds.h"
#include "toolkit/include/ToolkitMessages.h"
#include "toolkit/include/qoFDT_Log.h"
#include "toolkit/include/qoFDT_ValueLists.h"
#include "toolkit/include/qoFDT_Variant.h"
#include "toolkit/include/qoFDT_VariantConversion.h"
#include "toolkit/thread/Workers.h"
#include "toolkit/values/qoFDT_InvokeId.h"

using namespace tables;

namespace {

constexpr DWORD kOfflineDelay = 2000;
constexpr DWORD kLongestOfflineDelay = 60000;

const char* StateName(LONG state) {
    constexpr const char* kNames[] = {"",
                                      "up",
                                      "destroyed",
                                      "zombie",
                                      "new created",
                                      "existing created",
                                      "new enabled",
                                      "running",
                                      "configured",
                                      "communication set",
                                      "going online",
                                      "going offline",
                                      "online"};
    return state > 0 && state < static_cast<LONG>(std::size(kNames)) ? kNames[state] : nullptr;
}

// Takes the DTM offline unless somebody needs the device again, or the frame has taken the communication
// back.
class CGoOfflineDelayWorker : public CWorker {
public:
    explicit CGoOfflineDelayWorker(const CComVariant& connection) : m_connection(connection) {}

    void Execute(IFdtContainer*, IqoFdtBaseDTM* dtm) override {
        const CComQIPtr<IqoFdtParameterHandler4> parameters(dtm);
        const CComQIPtr<IqoFdtDtmEvents> events(dtm);
        if (!parameters || !events) return;
        const HANDLE never = CreateEvent(nullptr, TRUE, FALSE, nullptr);
        LONG state = dsNOTHING;
        // While the DTM is still going online it cannot be sent offline.
        for (DWORD waited = 0; waited < kLongestOfflineDelay; waited += kOfflineDelay) {
            WaitWithMessagePump(never, kOfflineDelay);
            if (!IsUnused(parameters) || FAILED(dtm->GetDTMState(&state)) || state != dsGOINGONLINE) break;
        }
        CloseHandle(never);
        if (state != dsONLINE || !IsUnused(parameters)) return;
        WriteLogA("nobody needs the device, go offline");
        events->OnDtmEvent(CComVariant(EVENT_GO_OFFLINE), CComVariant());
    }

private:
    bool IsUnused(IqoFdtParameterHandler4* parameters) const {
        CComVariant holds, connection;
        if (FAILED(parameters->GetParameterValue(CComVariant(common::OnlineHolds), &holds)) ||
            FAILED(parameters->GetParameterValue(CComVariant(common::Connection), &connection)) ||
            WholeNumberOf(holds) != 0)
            return false;
        if (VariantValuesEqual(connection, m_connection)) return true;
        WriteLogA("communication is already released, end of GO_OFFLINE worker thread");
        return false;
    }

    CComVariant m_connection;
};

}  // namespace

// --- States ---------------------------------------------------------------------------------------------

HRESULT TableDevice::UpdateDTMState(LONG state) {
    const LONG old = State();
    if (state == old) return S_OK;
    // Whoever has waited for an earlier attempt must not connect behind the back of a frame that takes its
    // channel back.
    if (state == dsGOINGONLINE && m_communicationReleased) return E_FAIL;
    const CComPtr<IUnknown> alive(GetControllingUnknown());
    return Guarded([&] {
        if (state == dsGOINGONLINE) {
            m_leftRunning = m_lastRunning;
            m_check.Expect();
            ForgetReads();  // others may have changed the device meanwhile
        }
        const HRESULT result = CqoFDT_BaseDTMImpl::UpdateDTMState(state);
        if (FAILED(result)) return result;
        if (const char* name = StateName(state)) WriteLogA((std::string("DTM state: ") + name).c_str());

        if (state >= dsCOMMUNICATIONSET && old < dsCOMMUNICATIONSET) EnterCommunication();
        if (state < dsCOMMUNICATIONSET && old >= dsCOMMUNICATIONSET) LeaveCommunication();
        if (state == dsCOMMUNICATIONSET && old == dsGOINGONLINE) {
            // No connection, so no check will end and let the actions go on.
            m_check.GiveUp();
            StartActionWorker();
        }
        return S_OK;
    });
}

void TableDevice::EnterCommunication() {
    if (const Variant* variant = FindVariant())
        for (const Setup& row : variant->setup)
            if (row.column == Column::Connected) ApplySetup(row, row.parameter);
    if (!m_onlineParameterizationOpen) EnableOnlineFunctions(true);
}

void TableDevice::LeaveCommunication() {
    EnableOnlineFunctions(false);
    m_handedOver.reset();
    m_actions.ReleaseRunning();
    while (!m_actions.IsEmpty()) {
        OnlineAction action = m_actions.Take();
        if (action.invokeId.Length() && !action.cancelled)
            RefuseTransfer(action, "Communication is released");
    }
    m_readCommands.clear();
    m_notConnected.clear();
}

void TableDevice::ForgetReads() {
    ForgetWhatIsCurrent();
    m_readCommands.clear();
    if (Tables().signals.pointsRead) SetStored(Tables().signals.pointsRead, CComVariant(LONG{0}));
}

void TableDevice::EnableOnlineFunctions(bool enable) {
    for (const Function& function : Tables().functions)
        if (!function.enabled) SetActiveXEnable(static_cast<LONG>(function.id), enable);
}

HRESULT TableDevice::SetCommunication(IFdtCommunication* communication, VARIANT_BOOL* result) {
    if (State() == dsCONFIGURED) m_communicationReleased = false;
    HoldForWhatRuns();
    return CqoFDT_BaseDTMImpl::SetCommunication(communication, result);
}

void TableDevice::OnCommunicationReleased() {
    m_communicationReleased = true;
    CComBSTR next;
    CreateInvokeId(&next);
    SetStored(common::Connection, CComVariant(next));
}

// Several may need the device at once: who finds that another one has begun to connect waits for that, and
// then no longer for an attempt of its own than for one alone.
bool TableDevice::BringOnline() {
    if (m_communicationReleased || IsAskedInsideNotice()) return false;
    const DWORD begin = GetTickCount();
    if (State() != dsCOMMUNICATIONSET) WaitWhileStateChanges();
    if (State() == dsCOMMUNICATIONSET && !GoOnlineAndWait() && State() == dsCOMMUNICATIONSET) return false;
    WaitWhileStateChanges(kGoingOnlineTimeout - std::min(GetTickCount() - begin, kGoingOnlineTimeout));
    return true;
}

HRESULT TableDevice::ConnectDevice() {
    const CComPtr<IUnknown> alive(GetControllingUnknown());
    return Guarded([&] { return BringOnline() && WaitForCheck() ? S_OK : S_FALSE; });
}

void TableDevice::GoOfflineLater() {
    WriteLogA("wait a while before going offline");
    if (FAILED(StartWorker(std::make_unique<CGoOfflineDelayWorker>(StoredValue(common::Connection)))))
        OnDtmEvent(CComVariant(EVENT_GO_OFFLINE), CComVariant());
}

// --- The device check -----------------------------------------------------------------------------------

// From outside the call that found the connection.
HRESULT TableDevice::StartConfigCheckThread() {
    if (FAILED(StartWork([this](IUnknown*) { return CheckDevice(); })))
        m_check.GiveUp();  // what waits is refused, instead of waiting for good
    return S_OK;
}

bool TableDevice::WaitForCheck() {
    // The frame may ask from inside the check's own request.
    if (m_check.IsRunningHere())
        return State() == dsONLINE && ReadIdentity(ExpectedDevice()) == Identity::Expected;
    if (State() == dsONLINE) m_check.Wait();
    return State() == dsONLINE && m_check.HasPassed();
}

HRESULT TableDevice::CheckDevice() {
    const CComPtr<IUnknown> alive(GetControllingUnknown());
    return Guarded([&] {
        WriteLogA("check the device");
        if (m_check.HasPassed()) {
            WriteLogA("device is already checked");
            return S_OK;
        }
        if (State() == dsGOINGONLINE) return S_OK;  // late, for the attempt before: this one has its own
        const Variant& expected = ExpectedDevice();
        Identity identity = Identity::Untold;
        const auto identify = [&] {
            if (State() == dsONLINE) identity = ReadIdentity(expected);
            return identity == Identity::Expected;
        };
        if (!m_check.Run(identify)) return S_OK;
        WriteLogA(m_check.HasPassed() ? "Device is successfully checked" : "Device check failed");
        if (!m_check.HasPassed() && State() == dsONLINE) {
            IUnknown* const dtm = GetControllingUnknown();
            if (identity == Identity::Other)  // each time: it must not be taken for the right one
                ReportError("%ls", LoadUserMessage(dtm, expected.wrongDeviceText).m_str);
            else
                ReportNotConnected(std::u16string(GetToolkitMessage(dtm, kNoAnswerMessage).View()));
            SendOffline();
        }
        if (m_check.HasPassed()) {
            m_notConnected.clear();
            EndWithoutPage(m_leftRunning);
        }
        StartActionWorker();
        return S_OK;
    });
}

void TableDevice::ReportNotConnected(const std::u16string& reason) {
    if (std::exchange(m_notConnected, reason) != reason) ReportError("%ls", reason.c_str());
}

// A data set that is not yet configured has no variant; the last one counts then. Tables without variants are
// content with any device.
const Variant& TableDevice::ExpectedDevice() {
    static constexpr Variant kAny{};
    if (const Variant* variant = FindVariant()) return *variant;
    return Tables().variants.empty() ? kAny : Tables().variants.back();
}

// Only what the device answers now counts, not what another one told before.
TableDevice::Identity TableDevice::ReadIdentity(const Variant& expected) {
    if (expected.identity.size() == 0) return Identity::Expected;
    for (const Condition& condition : expected.identity)
        SetParamAttributes(condition.parameter, PA_DISPLAY_VALUE, {});
    const CComBSTR text = LoadUserMessage(GetControllingUnknown(), kVerifyingText);
    SendProgress(text, 0, VARIANT_TRUE);
    VARIANT_BOOL success = VARIANT_FALSE;
    BlockingReadDeviceParameter(CComVariant(expected.identity.begin()->parameter), &success);
    SendProgress(text, 0, VARIANT_FALSE);
    for (const Condition& condition : expected.identity) {
        const CComVariant answered = DisplayValue(condition.parameter);
        if (answered.vt == VT_EMPTY) return Identity::Untold;
        if (std::ranges::find(condition.values, WholeNumberOf(answered)) == condition.values.end())
            return Identity::Other;
    }
    return Identity::Expected;
}

// That nobody answers is said once, by the check or the transfer that ends with it; the check says also that
// the device does not tell its identity.
HRESULT TableDevice::OnDevParResponse(VARIANT_BOOL success, VARIANT id, VARIANT value, BSTR error) {
    const auto runs = [&](DWORD flag) { return WholeNumberOf(StoredValue(flag)) > 0; };
    const bool isUnanswered =
        WholeNumberOf(StoredValue(common::ResponseCode)) == CommandOutcome::kNoUsableAnswer;
    const auto& identity = ExpectedDevice().identity;
    const bool isOfCheck = m_check.IsAwaited() && identity.size() &&
                           WholeNumberOf(id) == static_cast<LONG>(identity.begin()->parameter);
    const bool isToldLater =
        !success && (isOfCheck || (isUnanswered && (m_check.IsAwaited() || runs(common::UploadRuns) ||
                                                    runs(common::DownloadRuns))));
    const bool isTold = !success && m_notesErrors && !isToldLater && !m_errors.emplace(ViewOf(error)).second;
    return CqoFDT_OnlineParameterImpl::OnDevParResponse(success, id, value,
                                                        isToldLater || isTold ? nullptr : error);
}

// --- Changes of parameters ------------------------------------------------------------------------------

// Who enters a value means it with what stands beside it: its unit, and for a point their number. What a page
// keeps for its next command, such as a number to simulate, is no value of the device.
void TableDevice::EnterWhatStandsBeside(DWORD id) {
    const auto isUntold = [&](DWORD beside) {
        const ParInfo* info = Parameters().Find(beside);
        return info && info->m_dwStatus & PS_NOT_TOLD;
    };
    const ParInfo* own = Parameters().Find(id);
    if (!own || own->m_dwKind != 1) return;
    if (const DWORD unit = UnitOf(this, id); isUntold(unit)) SetStored(unit, StoredValue(unit));
    for (const Request& row : Tables().download) {
        const DWORD count = row.details.countedBy;
        if (!count || !isUntold(count)) continue;
        const Command* command = Device().AddressOf(id, tables::Write, View().variant).command;
        if (command && command->number == row.command) SetStored(count, StoredValue(count));
    }
}

HRESULT TableDevice::OnParameterChanged(DWORD id, const VARIANT& value, DWORD userChange) {
    const HRESULT result = CqoFDT_OnlineParameterImpl::OnParameterChanged(id, value, userChange);
    if (FAILED(result)) return result;
    if (m_notesTold)
        m_told.insert(id);
    else if (userChange)
        EnterWhatStandsBeside(id);
    if (id == common::OnlineHolds) m_notConnected.clear();
    const bool connected = State() == dsGOINGONLINE || State() == dsONLINE;
    if (id == common::OnlineHolds && connected && WholeNumberOf(value) == 0) GoOfflineLater();
    if (id == Tables().signals.forgetReads && (WholeNumberOf(value) & 0xFF) == 1) ForgetReads();
    return S_OK;
}
