// Uploads and downloads: asked for one at a time, run one after the other.

#include "toolkit/include/CommonParameters.h"
#include "toolkit/include/DeviceCommand.h"
#include "toolkit/include/DeviceWork.h"
#include "toolkit/include/DtmEvents.h"
#include "toolkit/include/ScopeExit.h"
#include "toolkit/include/TextIds.h"
#include "toolkit/include/ToolkitMessages.h"
#include "toolkit/include/interfaces/Parameters.h"
#include "toolkit/include/qoFDT_DtmThreadImpl.h"
#include "toolkit/include/qoFDT_VariantConversion.h"
#include "toolkit/thread/DtmThreadEvents.h"

using Thread = CqoFDT_DtmThreadImpl;

// What tells an upload from a download.
struct Thread::TransferKind {
    HRESULT (IqoFdtOnlineParameter::*run)(BSTR request, BSTR invokeId, VARIANT_BOOL* success);
    HRESULT (IqoFdtParameterHandler4::*runOfHandler)(BSTR request, VARIANT_BOOL* success);
    HRESULT (IDtmEvents::*finished)(BSTR invokeId, VARIANT_BOOL success);
    LONG failureMessage;
};

const Thread::TransferKind Thread::kUpload = {&IqoFdtOnlineParameter::DoReadParamListFromDevice,
                                              &IqoFdtParameterHandler4::UploadDeviceParameter,
                                              &IDtmEvents::OnUploadFinished, 1008};
const Thread::TransferKind Thread::kDownload = {&IqoFdtOnlineParameter::DoWriteParamListToDevice,
                                                &IqoFdtParameterHandler4::DownloadDeviceParameter,
                                                &IDtmEvents::OnDownloadFinished, 1007};

namespace {

// The device has said why it refused; that it stayed silent nobody has said yet.
CComBSTR FailureText(IqoFdtBaseDTM* dtm, LONG message) {
    CComBSTR text = GetToolkitMessage(dtm, message);
    const CComQIPtr<IqoFdtParameterHandler4> parameters(dtm);
    CComVariant code;
    if (parameters) parameters->GetParameterValue(CComVariant(common::ResponseCode), &code);
    if (WholeNumberOf(code) == CommandOutcome::kNoUsableAnswer)
        (text += u". ") += GetToolkitMessage(dtm, kNoAnswerMessage).View();
    return text;
}

}  // namespace

HRESULT Thread::StartTransfer(DWORD code, const VARIANT& data) {
    if (m_current) return E_FAIL;
    SOnlineParamData asked;
    if (!asked.FromVariant(data)) return E_FAIL;
    const auto transfer =
        std::make_shared<SDtmThreadRequest>(SDtmThreadRequest{code, asked.m_bsInvokeId, asked.m_bsRequest});
    const HRESULT result = PostThreadEvent(code, CComVariant());
    if (FAILED(result)) return E_FAIL;
    m_requests.push_back(transfer);
    if (transfer->invokeId.Length())
        m_current = transfer;
    else
        ++m_ownTransfers;
    return S_OK;
}

// Comes while the transfer waits its turn, or in the middle of it: this thread then waits for the DTM object.
// S_FALSE: there is none with this id, it may have ended.
HRESULT Thread::CancelTransfer(DWORD, const VARIANT& data) {
    CComVariant invokeId;
    const HRESULT result = invokeId.ChangeType(VT_BSTR, &data);
    if (FAILED(result)) return result;
    const CComQIPtr<IqoFdtOnlineParameter> online(m_pDtm);
    const CComQIPtr<IqoFdtParameterHandler4> handler(m_pDtm);
    if (!online && !handler) return E_NOINTERFACE;

    const auto transfer = m_current;
    if (!transfer || transfer->invokeId.View() != ViewOf(invokeId.bstrVal)) return S_FALSE;
    VARIANT_BOOL cancelled = VARIANT_FALSE;
    const HRESULT answer = online ? online->CancelParamListTransfer(transfer->invokeId, &cancelled)
                                  : handler->CancelRequestDeviceParameter(&cancelled);
    if (FAILED(answer) || !cancelled || m_current != transfer) return S_FALSE;
    m_current.reset();
    return S_OK;
}

HRESULT Thread::ProcessNextRequest(DWORD, const VARIANT&) {
    if (m_requests.empty() || m_transferRunning) return S_OK;
    m_transferRunning = true;
    const auto transfer = m_requests.front();
    m_requests.pop_front();
    // The next one starts behind the events that already wait.
    const ScopeExit next([&] { OnServiceFinished(nullptr, CComVariant(), CComVariant()); });
    if (transfer->invokeId.Length() && transfer != m_current) return S_OK;  // cancelled before its turn
    return transfer->code == ETM_UPLOAD ? Upload(transfer->invokeId, transfer->request)
                                        : Download(transfer->invokeId, transfer->request);
}

HRESULT Thread::Upload(BSTR invokeId, BSTR request) {
    return RunTransfer(kUpload, invokeId, request);
}

HRESULT Thread::Download(BSTR invokeId, BSTR request) {
    return RunTransfer(kDownload, invokeId, request);
}

// Runs m_current, or one without invoke id. The frame hears of its end unless it has cancelled it meanwhile,
// in whichever way it ends: a lost line or a user of the DTM may break it off too.
HRESULT Thread::RunTransfer(const TransferKind& kind, BSTR invokeId, BSTR request) {
    const auto transfer = SysStringLen(invokeId) ? m_current : nullptr;
    const ScopeExit ended([&] {
        if (!transfer)
            --m_ownTransfers;
        else if (m_current == transfer)
            m_current.reset();
    });
    const CComPtr<IqoFdtBaseDTM> dtm = m_pDtm;
    const CComQIPtr<IDtmEvents> frame(m_pFrame);
    if (!frame || !dtm) return E_FAIL;
    RaiseDtmEvent(EVENT_CANCELLED, CComVariant(false));
    if (transfer && m_current != transfer)
        return S_OK;  // cancelled during that call, which has put the flag back

    const CComQIPtr<IDtmOnlineHold> hold(dtm);
    const bool held = hold && SUCCEEDED(hold->HoldOnline());
    const ScopeExit release([&] {
        if (held) hold->ReleaseOnline();
    });

    VARIANT_BOOL success = VARIANT_FALSE;
    HRESULT result = S_OK;
    if (const CComQIPtr<IqoFdtOnlineParameter> online(dtm); online)
        result = CallAsWork(dtm, kind.run, request, invokeId, &success);
    else if (const CComQIPtr<IqoFdtParameterHandler4> handler(dtm); handler)
        result = CallAsWork(dtm, kind.runOfHandler, request, &success);

    const auto isWanted = [&] { return transfer && m_current == transfer; };
    if (FAILED(result)) success = VARIANT_FALSE;
    if (!success && isWanted()) {
        const CComBSTR text = FailureText(dtm, kind.failureMessage);
        CComBSTR tag;
        if (SUCCEEDED(dtm->GetSystemTag(&tag)) && isWanted()) frame->OnErrorMessage(tag, text);
    }
    if (isWanted()) {
        m_current.reset();  // the frame may ask for the next one inside the notice
        (frame.p->*kind.finished)(invokeId, success);
    }
    return S_OK;
}
