// The whole data set from and to the device. The DTM thread calls this for what was posted to it.

#include <algorithm>

#include "platform/window/dialog.h"
#include "toolkit/include/CommonParameters.h"
#include "toolkit/include/DeviceWork.h"
#include "toolkit/include/ScopeExit.h"
#include "toolkit/include/TableDevice.h"
#include "toolkit/include/TextIds.h"
#include "toolkit/include/ToolkitMessages.h"
#include "toolkit/include/qoFDT_Text.h"
#include "toolkit/include/qoFDT_VariantConversion.h"

using namespace tables;

namespace {

constexpr BYTE kReadIdentity = 0;

constexpr UINT kOverwriteQuestion = 865;
constexpr UINT kNotToldText = 970;

constexpr DWORD kOnlineParameterization = 12;  // FDT's number for the function

}  // namespace

// --- Transfers and windows take turns -------------------------------------------------------------------

// A window is applied: what it changes goes to the device and into the data set as a whole.
HRESULT TableDevice::StopParamUpdate(LONG mode) {
    m_applyingWindows = std::max(0, m_applyingWindows + (mode > 0 ? 1 : -1));
    return SuspendRefresh(m_applyingWindows);  // until the last one has ended
}

void TableDevice::WaitForWindows() {
    constexpr DWORD kInterval = 20;  // ms
    while (m_applyingWindows > 0 && State() == dsONLINE && !m_transferCancelled) Pause(kInterval);
}

void TableDevice::CountTransfers(int change) {
    const bool wereThere = m_comingTransfers > 0;
    m_comingTransfers += change;
    const bool areThere = m_comingTransfers > 0;
    if (areThere != wereThere) SetStored(common::Progress, CComVariant(static_cast<BYTE>(areThere)));
}

// Windows show how far it is, as the frame does.
HRESULT TableDevice::SendProgress(BSTR text, SHORT percent, SHORT mode) {
    if (m_comingTransfers && mode)
        SetStored(common::Progress, CComVariant(static_cast<BYTE>(std::clamp<SHORT>(percent, 1, 100))));
    return CqoFDT_BaseDTMImpl::SendProgress(text, percent, mode);
}

template <class Work>
HRESULT TableDevice::TransferWithProgress(DWORD runningFlag, Work transfer) {
    WaitForWindows();
    if (m_transferCancelled) return E_ABORT;
    if (State() != dsONLINE) return E_FAIL;
    UpdateDependentParameters();
    SendProgress(LoadUserMessage(GetControllingUnknown(), kCommunicationText), 0, VARIANT_TRUE);
    const ScopeExit endProgress([&] { SendProgress(nullptr, 0, VARIANT_FALSE); });
    SetStored(runningFlag, CComVariant(BYTE{1}));
    const ScopeExit endFlag([&] { SetStored(runningFlag, CComVariant(BYTE{0})); });
    m_errors.clear();
    const ScopedCount noted(m_notesErrors);
    return transfer();
}

// Some devices must tell who they are before anything is transferred.
bool TableDevice::ReadsIdentity() {
    if (!Tables().transfersReadIdentity) return true;
    AddPendingParameter(kReadIdentity);
    return WholeNumberOf(ShownValue(common::DeviceId)) > 0;
}

HRESULT TableDevice::DoReadParamListFromDevice(BSTR request, BSTR invokeId, VARIANT_BOOL* success) {
    if (!success) return E_INVALIDARG;
    *success = VARIANT_FALSE;
    return Held([&]() -> HRESULT {
        const ComingTransfer windowsWait(*this);
        m_handedOver.reset();
        if (m_transferCancelled) return E_ABORT;
        if (State() != dsONLINE) return E_FAIL;
        if (!ReadsIdentity()) return E_FAIL;
        DelaySaveRequests(true);
        const ScopeExit endDelay([&] { DelaySaveRequests(false); });
        const HRESULT result = TransferWithProgress(common::UploadRuns, [&] {
            const auto readAll = [&] {
                return CqoFDT_OnlineParameterImpl::DoReadParamListFromDevice(request, invokeId, success);
            };
            HRESULT read = readAll();
            // Another sensor has been mounted since the last transfer, and tells other values.
            if (SUCCEEDED(read) && *success && UpdateDependentParameters()) read = readAll();
            if (SUCCEEDED(read) && *success) MarkWhatWasNotTold();
            return read;
        });
        if (SUCCEEDED(result) && *success) MarkDataSetModified();
        return result;
    });
}

HRESULT TableDevice::DoWriteParamListToDevice(BSTR request, BSTR invokeId, VARIANT_BOOL* success) {
    if (!success) return E_INVALIDARG;
    *success = VARIANT_FALSE;
    return Held([&]() -> HRESULT {
        const ComingTransfer windowsWait(*this);
        m_handedOver.reset();
        if (m_transferCancelled) return E_ABORT;
        if (State() != dsONLINE) return E_FAIL;
        if (!ReadsIdentity()) return E_FAIL;
        if (Tables().downloadAsksUser && m_onlineParameterizationOpen) {
            LONG answer = 0;
            UserMessage(LoadUserMessage(GetControllingUnknown(), kOverwriteQuestion), CComBSTR(u""),
                        CComVariant(MB_YESNO | MB_ICONQUESTION), &answer);
            if (answer != IDYES) return E_FAIL;
        }
        return TransferWithProgress(common::DownloadRuns, [&] {
            const ScopeExit forget([&] { ForgetReads(); });  // not every answer repeats what was written
            return CqoFDT_OnlineParameterImpl::DoWriteParamListToDevice(request, invokeId, success);
        });
    });
}

HRESULT TableDevice::UploadParameterList(VARIANT invokeId) {
    m_told.clear();
    HRESULT result = E_FAIL;
    {
        const ScopedCount noted(m_notesTold);
        result = CqoFDT_BaseDTMImpl::UploadParameterList(invokeId);
    }
    TrimTextParameters(SUCCEEDED(result));
    return result;
}

// Older devices tell less. Nobody knows those values then, so the user hears of them, and they stay marked
// until somebody enters them: a download leaves the device's. What it has at all is known when the relations
// have run on what it told.
void TableDevice::MarkWhatWasNotTold() {
    std::vector<DWORD> untold;
    for (const DownloadStep& step : DownloadSteps())
        for (const std::vector<DWORD>& ids : {step.settings, step.untold})
            std::ranges::copy_if(ids, std::back_inserter(untold), [&](DWORD id) {
                return !m_told.contains(id) && std::ranges::find(untold, id) == untold.end();
            });
    for (const DWORD id : untold) MarkNotTold(id);
    ReportParameters(kNotToldText, NamesOf(untold));
}

// The device fills texts up with blanks. Pages show also what came before an upload failed.
void TableDevice::TrimTextParameters(bool uploaded) {
    for (const DWORD id : Tables().trimmedTexts) {
        const ParInfo* info = Parameters().Find(id);
        if (!info || info->m_dwStatus & PS_NOT_TOLD) continue;
        const CComVariant text = uploaded ? ShownValue(id) : DisplayValue(id);
        CComBSTR trimmed;
        if (text.vt != VT_BSTR || FAILED(TrimTrailingBlanks(text.bstrVal, &trimmed))) continue;
        SetDisplayValue(id, CComVariant(trimmed));
        if (uploaded) SetStored(id, CComVariant(trimmed));
    }
}

bool TableDevice::UpdateDependentParameters() {
    bool areOthers = false;
    for (const Dependent& dependent : Tables().dependents) {
        AddPendingParameter(dependent.command);
        const CComVariant shown = DisplayValue(dependent.source);
        if (shown.vt == VT_EMPTY) continue;
        areOthers |= WholeNumberOf(StoredValue(dependent.target)) != WholeNumberOf(shown);
        OnParameterChanged(dependent.target, shown, 0);
    }
    return areOthers;
}

// --- The online parameterization ------------------------------------------------------------------------

namespace {

bool IsOnlineParameterization(const DeviceTables& tables, LONG function) {
    for (const Function& known : tables.functions)
        if (static_cast<LONG>(known.id) == function) return known.applicationId == kOnlineParameterization;
    return false;
}

}  // namespace

HRESULT TableDevice::SetActiveX(BSTR invokeId, IUnknown* control, LONG flags) {
    const HRESULT result = CqoFDT_FunctionContainerImpl::SetActiveX(invokeId, control, flags);
    if (SUCCEEDED(result) && IsOnlineParameterization(Tables(), GetFunctionOf(invokeId))) {
        m_onlineParameterizationOpen = true;
        m_readCommands.clear();  // what was read when it was open before may be hours old
    }
    return result;
}

HRESULT TableDevice::ReleaseActiveX(BSTR invokeId) {
    if (IsOnlineParameterization(Tables(), GetFunctionOf(invokeId))) m_onlineParameterizationOpen = false;
    return CqoFDT_FunctionContainerImpl::ReleaseActiveX(invokeId);
}
