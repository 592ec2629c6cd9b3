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

std::shared_ptr<Thread::Transfer> Thread::TransferOfFrame() const {
    for (const auto& transfer : m_transfers)
        if (transfer->isWanted && transfer->invokeId.Length()) return transfer;
    return nullptr;
}

HRESULT Thread::StartTransfer(DWORD code, const VARIANT& data) {
    SOnlineParamData asked;
    if (TransferOfFrame() || !asked.FromVariant(data) || FAILED(PostThreadEvent(code, CComVariant())))
        return E_FAIL;
    m_transfers.push_back(std::make_shared<Transfer>(Transfer{code, asked.m_bsInvokeId, asked.m_bsRequest}));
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

    const auto transfer = TransferOfFrame();
    if (!transfer || transfer->invokeId.View() != ViewOf(invokeId.bstrVal)) return S_FALSE;
    VARIANT_BOOL cancelled = VARIANT_FALSE;
    const HRESULT answer = online ? online->CancelParamListTransfer(transfer->invokeId, &cancelled)
                                  : handler->CancelRequestDeviceParameter(&cancelled);
    if (FAILED(answer) || !cancelled || !transfer->isWanted) return S_FALSE;
    transfer->isWanted = false;
    return S_OK;
}

HRESULT Thread::ProcessNextRequest(DWORD, const VARIANT&) {
    if (m_transfers.empty() || m_transferRunning) return S_OK;
    m_transferRunning = true;
    const auto transfer = m_transfers.front();
    // The next one starts behind the events that already wait.
    const ScopeExit next([&] {
        std::erase(m_transfers, transfer);
        OnServiceFinished(nullptr, CComVariant(), CComVariant());
    });
    return transfer->isWanted ? RunTransfer(*transfer) : S_OK;
}

HRESULT Thread::Upload(BSTR invokeId, BSTR request) {
    Transfer transfer{ETM_UPLOAD, CComBSTR(ViewOf(invokeId)), CComBSTR(ViewOf(request))};
    return RunTransfer(transfer);
}

HRESULT Thread::Download(BSTR invokeId, BSTR request) {
    Transfer transfer{ETM_DOWNLOAD, CComBSTR(ViewOf(invokeId)), CComBSTR(ViewOf(request))};
    return RunTransfer(transfer);
}

// The frame hears of its end unless it has cancelled it meanwhile, in whichever way it ends: a lost line or a
// user of the DTM may break it off too.
HRESULT Thread::RunTransfer(Transfer& transfer) {
    const TransferKind& kind = transfer.code == ETM_UPLOAD ? kUpload : kDownload;
    const ScopeExit ended([&] { transfer.isWanted = false; });
    const CComPtr<IqoFdtBaseDTM> dtm = m_pDtm;
    const CComQIPtr<IDtmEvents> frame(m_pFrame);
    if (!frame || !dtm) return E_FAIL;
    RaiseDtmEvent(EVENT_CANCELLED, CComVariant(false));
    if (!transfer.isWanted) return S_OK;  // cancelled during that call, which has put the flag back

    const CComQIPtr<IDtmOnlineHold> hold(dtm);
    const bool held = hold && SUCCEEDED(hold->HoldOnline());
    const ScopeExit release([&] {
        if (held) hold->ReleaseOnline();
    });

    VARIANT_BOOL success = VARIANT_FALSE;
    HRESULT result = S_OK;
    if (const CComQIPtr<IqoFdtOnlineParameter> online(dtm); online)
        result = CallAsWork(dtm, kind.run, transfer.request, transfer.invokeId, &success);
    else if (const CComQIPtr<IqoFdtParameterHandler4> handler(dtm); handler)
        result = CallAsWork(dtm, kind.runOfHandler, transfer.request, &success);

    if (FAILED(result)) success = VARIANT_FALSE;
    if (!success && transfer.isWanted) {  // also when a window has asked for it
        const CComBSTR text = FailureText(dtm, kind.failureMessage);
        CComBSTR tag;
        if (SUCCEEDED(dtm->GetSystemTag(&tag)) && transfer.isWanted) frame->OnErrorMessage(tag, text);
    }
    if (transfer.isWanted && transfer.invokeId.Length()) {
        transfer.isWanted = false;  // the frame may ask for the next one inside the notice
        (frame.p->*kind.finished)(transfer.invokeId, success);
    }
    return S_OK;
}
