#include "frame/Container.h"

#include <algorithm>
#include <filesystem>

#include "frame/Documents.h"
#include "frame/Frame.h"
#include "frame/Incoming.h"

CComPtr<Container> Container::Create(const std::shared_ptr<Instance>& instance) {
    CComObject<Container>* container = nullptr;
    if (FAILED(CComObject<Container>::CreateInstance(&container))) throw std::bad_alloc();
    container->m_instance = instance;
    container->m_name = instance->name;
    container->m_transcript = instance->GetFrame().transcript;
    return container;
}

HRESULT Container::RefuseMissing(void* object, REFIID iid, void**, DWORD_PTR) {
    const auto instance = static_cast<Container*>(object)->m_instance.lock();
    if (!instance) return S_FALSE;
    const auto& missing = instance->GetFrame().switches.missing;
    return std::ranges::find(missing, iid) == missing.end() ? S_FALSE : E_NOINTERFACE;
}

// --- IFdtContainer ----------------------------------------------------------------------------------------

HRESULT Container::SaveRequest(BSTR systemTag) {
    Incoming call(*m_transcript, m_name, "IFdtContainer.SaveRequest", systemTag);
    const auto instance = m_instance.lock();
    if (instance && instance->GetFrame().switches.savesOnRequest) instance->SaveSoon();
    return call.Answer();
}

HRESULT Container::LockDataSet(BSTR systemTag, VARIANT_BOOL* result) {
    Incoming call(*m_transcript, m_name, "IFdtContainer.LockDataSet", systemTag);
    const auto instance = m_instance.lock();
    if (!instance) return call.Answer(result, false);
    const auto siblings = instance->GetFrame().Siblings(*instance);
    const bool granted = instance->GetFrame().switches.locksDataSets &&
                         std::ranges::none_of(siblings, [](const auto& other) { return other->locked; });
    instance->locked = granted;
    if (granted) {
        for (const auto& other : siblings)
            other->Call(DTM_METHOD(IFdtEvents, OnLockDataSet), CComBSTR(ViewOf(systemTag)), CComBSTR(m_name));
    }
    return call.Answer(result, granted);
}

HRESULT Container::UnlockDataSet(BSTR systemTag, VARIANT_BOOL* result) {
    Incoming call(*m_transcript, m_name, "IFdtContainer.UnlockDataSet", systemTag);
    const auto instance = m_instance.lock();
    if (!instance || !instance->GetFrame().switches.unlocksDataSets) return call.Answer(result, false);
    instance->locked = false;
    for (const auto& other : instance->GetFrame().Siblings(*instance))
        other->Call(DTM_METHOD(IFdtEvents, OnUnlockDataSet), CComBSTR(ViewOf(systemTag)), CComBSTR(m_name));
    return call.Answer(result, true);
}

HRESULT Container::GetXmlSchemaPath(BSTR* folder) {
    Incoming call(*m_transcript, m_name, "IFdtContainer.GetXmlSchemaPath");
    const auto program = std::filesystem::read_symlink("/proc/self/exe");
    return call.Answer(folder, CComBSTR((program.parent_path() / "schemas").u16string()));
}

// --- IDtmEvents -------------------------------------------------------------------------------------------

HRESULT Container::OnParameterChanged(BSTR systemTag, BSTR document) {
    Incoming call(*m_transcript, m_name, "IDtmEvents.OnParameterChanged", systemTag, document);
    const auto instance = m_instance.lock();
    if (!instance) return call.Answer();
    for (const auto& other : instance->GetFrame().Siblings(*instance))
        other->Call(DTM_METHOD(IFdtEvents, OnParameterChanged), CComBSTR(ViewOf(systemTag)),
                    CComBSTR(ViewOf(document)));
    return call.Answer();
}

HRESULT Container::OnErrorMessage(BSTR systemTag, BSTR text) {
    Incoming call(*m_transcript, m_name, "IDtmEvents.OnErrorMessage", systemTag, text);
    if (const auto instance = m_instance.lock()) {
        instance->TellError(ToUtf8(ViewOf(text)));
        instance->GetFrame().user.ShowError(m_name, ToUtf8(ViewOf(text)));
    }
    return call.Answer();
}

HRESULT Container::OnProgress(BSTR systemTag, BSTR text, SHORT percent, SHORT show) {
    Incoming call(*m_transcript, m_name, "IDtmEvents.OnProgress", systemTag, text, percent, show);
    const auto instance = m_instance.lock();
    if (!instance) return call.Answer();
    if (!instance->GetFrame().switches.acceptsProgress) return call.Answer(E_FAIL);
    instance->GetFrame().user.ShowProgress(m_name, ToUtf8(ViewOf(text)), percent, show != 0);
    return call.Answer();
}

HRESULT Container::OnUploadFinished(BSTR invokeId, VARIANT_BOOL success) {
    Incoming call(*m_transcript, m_name, "IDtmEvents.OnUploadFinished", invokeId, success);
    if (const auto instance = m_instance.lock())
        instance->Tell(ToUtf8(ViewOf(invokeId)), DescribeFlag(success));
    return call.Answer();
}

HRESULT Container::OnDownloadFinished(BSTR invokeId, VARIANT_BOOL success) {
    Incoming call(*m_transcript, m_name, "IDtmEvents.OnDownloadFinished", invokeId, success);
    if (const auto instance = m_instance.lock())
        instance->Tell(ToUtf8(ViewOf(invokeId)), DescribeFlag(success));
    return call.Answer();
}

HRESULT Container::OnApplicationClosed(BSTR invokeId) {
    Incoming call(*m_transcript, m_name, "IDtmEvents.OnApplicationClosed", invokeId);
    if (const auto instance = m_instance.lock()) instance->Tell(ToUtf8(ViewOf(invokeId)), "closed");
    return call.Answer();
}

HRESULT Container::OnFunctionChanged(BSTR systemTag) {
    Incoming call(*m_transcript, m_name, "IDtmEvents.OnFunctionChanged", systemTag);
    return call.Answer();
}

HRESULT Container::OnChannelFunctionChanged(BSTR systemTag, BSTR text) {
    Incoming call(*m_transcript, m_name, "IDtmEvents.OnChannelFunctionChanged", systemTag, text);
    return call.Answer();
}

HRESULT Container::OnPrint(BSTR systemTag, BSTR text) {
    Incoming call(*m_transcript, m_name, "IDtmEvents.OnPrint", systemTag, text);
    return call.Answer();
}

HRESULT Container::OnNavigation(BSTR systemTag) {
    Incoming call(*m_transcript, m_name, "IDtmEvents.OnNavigation", systemTag);
    return call.Answer();
}

HRESULT Container::OnOnlineStateChanged(BSTR systemTag, VARIANT_BOOL online) {
    Incoming call(*m_transcript, m_name, "IDtmEvents.OnOnlineStateChanged", systemTag, online);
    return call.Answer();
}

HRESULT Container::OnPreparedToRelease(BSTR systemTag) {
    Incoming call(*m_transcript, m_name, "IDtmEvents.OnPreparedToRelease", systemTag);
    if (const auto instance = m_instance.lock()) instance->Tell("OnPreparedToRelease", "prepared");
    return call.Answer();
}

HRESULT Container::OnPreparedToReleaseCommunication(BSTR systemTag) {
    Incoming call(*m_transcript, m_name, "IDtmEvents.OnPreparedToReleaseCommunication", systemTag);
    if (const auto instance = m_instance.lock())
        instance->Tell("OnPreparedToReleaseCommunication", "prepared");
    return call.Answer();
}

HRESULT Container::OnInvokedFunctionFinished(BSTR invokeId, VARIANT_BOOL success) {
    Incoming call(*m_transcript, m_name, "IDtmEvents.OnInvokedFunctionFinished", invokeId, success);
    if (const auto instance = m_instance.lock())
        instance->Tell(ToUtf8(ViewOf(invokeId)), DescribeFlag(success));
    return call.Answer();
}

HRESULT Container::OnStateChanged(BSTR systemTag, BSTR transition) {
    Incoming call(*m_transcript, m_name, "IDtmStateEvents.OnStateChanged", systemTag, transition);
    return call.Answer();
}

// --- Windows and questions --------------------------------------------------------------------------------

HRESULT Container::OpenActiveXControlRequest(BSTR systemTag, BSTR functionCall, VARIANT_BOOL* result) {
    Incoming call(*m_transcript, m_name, "IFdtActiveX.OpenActiveXControlRequest", systemTag, functionCall);
    const auto instance = m_instance.lock();
    return call.Answer(result, instance && instance->GetFrame().user.OpenUserInterface(
                                               *instance, ToUtf8(ViewOf(functionCall))));
}

HRESULT Container::CloseActiveXControlRequest(BSTR invokeId, VARIANT_BOOL* result) {
    Incoming call(*m_transcript, m_name, "IFdtActiveX.CloseActiveXControlRequest", invokeId);
    const auto instance = m_instance.lock();
    return call.Answer(result, instance && instance->GetFrame().user.CloseUserInterface(
                                               *instance, ToUtf8(ViewOf(invokeId))));
}

HRESULT Container::UserDialog(BSTR systemTag, BSTR userMessage, BSTR* answer) {
    Incoming call(*m_transcript, m_name, "IFdtDialog.UserDialog", systemTag, userMessage);
    const auto instance = m_instance.lock();
    if (!instance) return call.Answer(E_FAIL);
    return call.Answer(
        answer, DialogAnswerDocument(instance->GetFrame().user.Ask(m_name, ToUtf8(ViewOf(userMessage)))));
}

// --- Data access and audit trail --------------------------------------------------------------------------

HRESULT Container::OnItemListResponse(BSTR invokeId, BSTR itemInformation) {
    Incoming call(*m_transcript, m_name, "IDtmSingleDeviceDataAccessEvents.OnItemListResponse", invokeId,
                  itemInformation);
    if (const auto instance = m_instance.lock())
        instance->Tell(ToUtf8(ViewOf(invokeId)), ToUtf8(ViewOf(itemInformation)));
    return call.Answer();
}

HRESULT Container::OnItemListChanged(BSTR systemTag) {
    Incoming call(*m_transcript, m_name, "IDtmSingleDeviceDataAccessEvents.OnItemListChanged", systemTag);
    return call.Answer();
}

HRESULT Container::OnReadResponse(BSTR invokeId, BSTR itemList) {
    Incoming call(*m_transcript, m_name, "IDtmSingleDeviceDataAccessEvents.OnReadResponse", invokeId,
                  itemList);
    if (const auto instance = m_instance.lock())
        instance->Tell(ToUtf8(ViewOf(invokeId)), ToUtf8(ViewOf(itemList)));
    return call.Answer();
}

HRESULT Container::OnWriteResponse(BSTR invokeId, BSTR itemList) {
    Incoming call(*m_transcript, m_name, "IDtmSingleDeviceDataAccessEvents.OnWriteResponse", invokeId,
                  itemList);
    if (const auto instance = m_instance.lock())
        instance->Tell(ToUtf8(ViewOf(invokeId)), ToUtf8(ViewOf(itemList)));
    return call.Answer();
}

HRESULT Container::OnStartTransaction(BSTR systemTag, VARIANT_BOOL* result) {
    Incoming call(*m_transcript, m_name, "IDtmAuditTrailEvents.OnStartTransaction", systemTag);
    return call.Answer(result, true);
}

HRESULT Container::OnAuditTrailEvent(BSTR systemTag, BSTR event) {
    Incoming call(*m_transcript, m_name, "IDtmAuditTrailEvents.OnAuditTrailEvent", systemTag, event);
    return call.Answer();
}

HRESULT Container::OnEndTransaction(BSTR systemTag, VARIANT_BOOL* result) {
    Incoming call(*m_transcript, m_name, "IDtmAuditTrailEvents.OnEndTransaction", systemTag);
    return call.Answer(result, true);
}

// --- IFdtTopology -----------------------------------------------------------------------------------------

// The devices of this frame stand side by side: none is connected through another.
HRESULT Container::GetChildNodes(BSTR systemTag, BSTR channelPath, BSTR* children) {
    Incoming call(*m_transcript, m_name, "IFdtTopology.GetChildNodes", systemTag, channelPath);
    return call.Answer(children, NoChildrenDocument());
}

HRESULT Container::GetDtmForSystemTag(BSTR systemTag, IUnknown** dtm) {
    Incoming call(*m_transcript, m_name, "IFdtTopology.GetDtmForSystemTag", systemTag);
    if (!dtm) return call.Answer(E_POINTER);
    *dtm = nullptr;
    const auto instance = m_instance.lock();
    if (!instance) return call.Answer(S_FALSE);
    for (const auto& other : instance->GetFrame().Instances()) {
        if (other != instance && other->systemTag == ToUtf8(ViewOf(systemTag))) {
            other->GetDtm().CopyTo(dtm);
            return call.Answer();
        }
    }
    return call.Answer(S_FALSE);
}

HRESULT Container::ReleaseDtmForSystemTag(BSTR systemTag, VARIANT_BOOL* result) {
    Incoming call(*m_transcript, m_name, "IFdtTopology.ReleaseDtmForSystemTag", systemTag);
    return call.Answer(result, true);
}
