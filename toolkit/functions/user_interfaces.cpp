// Open user interfaces: registered while they are open, told what happens, closed by the frame.

#include <algorithm>

#include "fdt/frame.h"
#include "toolkit/functions/qoFDT_FunctionContainerImpl.h"
#include "toolkit/include/DtmEvents.h"
#include "toolkit/include/PageInformation.h"
#include "toolkit/include/PageMessages.h"
#include "toolkit/include/interfaces/Dtm.h"

using Functions = CqoFDT_FunctionContainerImpl;

namespace {

// The function-call document of a user interface; empty for one that has none.
CComBSTR FunctionCallOf(IUnknown* control) {
    const CComQIPtr<IqoFdtActiveXInfo> info(control);
    CComVariant document;
    if (!info || FAILED(info->GetActiveXInformation(CComVariant(kFunctionCall), &document)) ||
        FAILED(document.ChangeType(VT_BSTR)))
        return {};
    return CComBSTR(ViewOf(document.bstrVal));
}

}  // namespace

Functions::SActiveXEntry* Functions::Find(BSTR invokeId) {
    for (SActiveXEntry& entry : m_open)
        if (entry.invokeId.View() == ViewOf(invokeId)) return &entry;
    return nullptr;
}

LONG Functions::GetFunctionOf(BSTR invokeId) const {
    for (const SActiveXEntry& entry : m_open)
        if (entry.invokeId.View() == ViewOf(invokeId)) return entry.functionId;
    return 0;
}

// --- Opening and closing --------------------------------------------------------------------------------

HRESULT Functions::SetActiveX(BSTR invokeId, IUnknown* control) {
    const HRESULT result = control ? SetActiveX(invokeId, control, 0) : ReleaseActiveX(invokeId);
    return FAILED(result) ? result : S_OK;
}

HRESULT Functions::SetActiveX(BSTR invokeId, IUnknown* control, LONG flags) {
    if (!control) return E_POINTER;
    return Guarded([&]() -> HRESULT {
        const CComPtr<IUnknown> alive(GetControllingUnknown());
        const CComPtr<IUnknown> held(control);
        const bool isFunction = !(flags & kInsideAnother);
        const CComQIPtr<IqoFdtActiveXInfo> info(control);
        CComBSTR functionCall;
        LONG functionId = 0;
        if (info) {
            if (Frame()) info->SetContainer(Frame());
            if (isFunction) functionCall = FunctionCallOf(control);
            if (functionCall.Length() && FAILED(GetFunctionCallId(functionCall, &functionId))) return S_FALSE;
        }
        // Before the frame hears of it, which may close it in the same call.
        if (!Find(invokeId))
            m_open.push_back({CComBSTR(ViewOf(invokeId)), functionCall, functionId, held, flags});
        if (functionCall.Length()) AddFunctionEvent(functionId, u"Function started");

        if (const CComQIPtr<IqoFdtActiveX4> page(control); page) {
            const HRESULT result = TellSituation(page, !info);
            if (FAILED(result)) return result;
            if (const auto events = Neighbour<IqoFdtDtmEvents>(); events)
                events->OnDtmEvent(CComVariant(EVENT_OPENED), CComVariant(CComBSTR(ViewOf(invokeId))));
        }
        if (isFunction) LockForFunction(invokeId);
        return S_OK;
    });
}

HRESULT Functions::TellSituation(IqoFdtActiveX4* page, bool withSchemaFolder) {
    const auto tell = [page](DWORD message, const CComVariant& data) {
        return page->ActiveXMessage(CComVariant(message), data);
    };
    const auto dtm = Neighbour<IqoFdtBaseDTM>();
    if (!dtm) return E_NOINTERFACE;
    HRESULT result = page->SetDTMState(m_state);
    if (SUCCEEDED(result) && withSchemaFolder && Frame()) {
        const CComPtr<IFdtContainer> frame(Frame());
        CComBSTR folder;
        result = frame->GetXmlSchemaPath(&folder);
        if (SUCCEEDED(result)) result = tell(AXM_SCHEMA_FOLDER, CComVariant(folder));
    }
    if (FAILED(result)) return result;
    CComBSTR deviceType;
    dtm->GetDeviceTypeText(&deviceType);
    result = tell(AXM_DEVICE_TYPE, CComVariant(deviceType));
    if (FAILED(result)) return result;
    tell(AXM_USER_LEVEL, CComVariant(UserLevel()));
    result = tell(AXM_TRANSLATION_FOLDER, CComVariant(GetTranslationFolder()));
    LCID language = 0;
    if (SUCCEEDED(result)) result = dtm->GetCurLanguageId(&language);
    if (SUCCEEDED(result)) result = tell(AXM_LANGUAGE, CComVariant(static_cast<LONG>(language)));
    if (SUCCEEDED(result)) result = tell(AXM_PRIVATE_DIALOGS, CComVariant(PrivateDialogsEnabled()));
    return result;
}

HRESULT Functions::ReleaseActiveX(BSTR invokeId) {
    return Guarded([&] {
        const CComPtr<IUnknown> alive(GetControllingUnknown());
        const CComVariant id(CComBSTR(ViewOf(invokeId)));
        if (!Find(invokeId)) return S_OK;
        if (const auto events = Neighbour<IqoFdtDtmEvents>(); events)
            events->OnDtmEvent(CComVariant(EVENT_CLOSED), id);

        const SActiveXEntry* entry = Find(id.bstrVal);
        if (!entry) return S_OK;
        const SActiveXEntry closed = *entry;
        m_open.erase(m_open.begin() + (entry - m_open.data()));
        if (closed.flags & kInsideAnother) return S_OK;
        if (closed.functionId > 0) AddFunctionEvent(closed.functionId, u"Function finished");
        SendThreadEvent(ETM_FRAMEEVENT_APPLICATIONCLOSED, id);
        UnlockForFunction(closed);
        return S_OK;
    });
}

void Functions::AddFunctionEvent(LONG functionId, const OLECHAR* descriptor) {
    const FunctionRecord* record = GetFunctionInfoFromId(functionId);
    const auto audit = Neighbour<IqoFdtAuditTrail>();
    if (!record || !audit) return;
    const CComBSTR label = GetFunctionString(record->label, functionId, u"Label");
    audit->AddFunctionEvent(CComBSTR(descriptor), label);
}

// Each running function holds one lock, given back when it ends. A frame that refuses it lets the function
// run, with displays that cannot change anything.
void Functions::LockForFunction(BSTR invokeId) {
    const SActiveXEntry* entry = Find(invokeId);
    const auto dtm = Neighbour<IqoFdtBaseDTM>();
    if (!entry || entry->lockHeld || !dtm) return;
    const FunctionRecord* record = GetFunctionInfoFromId(entry->functionId);
    if (!record || record->status & FUNCTION_WITHOUT_LOCK) return;
    const bool counted = SUCCEEDED(dtm->LockDataSet(TRUE));
    SActiveXEntry* still = Find(invokeId);  // it may have closed meanwhile
    if (counted && still)
        still->lockHeld = true;
    else if (counted)
        dtm->UnlockDataSet();
    if (!IsDataSetLocked()) FireActiveXMessage(CComVariant(AXM_DATA_SET_LOCKED), CComVariant(false));
}

void Functions::UnlockForFunction(const SActiveXEntry& closed) {
    const auto dtm = Neighbour<IqoFdtBaseDTM>();
    if (closed.lockHeld && dtm) dtm->UnlockDataSet();
}

// --- Messages to all ------------------------------------------------------------------------------------

// They may open and close during the calls. Answers the last failure.
HRESULT Functions::Visit(const std::function<HRESULT(IqoFdtActiveX4*)>& call) {
    return Guarded([&] {
        const CComPtr<IUnknown> alive(GetControllingUnknown());
        HRESULT result = S_OK;
        for (const SActiveXEntry& entry : std::vector(m_open)) {
            const SActiveXEntry* still = Find(entry.invokeId);
            if (!still || still->control != entry.control) continue;
            const CComQIPtr<IqoFdtActiveX4> page(entry.control);
            const HRESULT answer = page ? call(page) : E_UNEXPECTED;
            if (FAILED(answer)) result = answer;
        }
        return result;
    });
}

HRESULT Functions::FireSetDTMState(LONG state) {
    m_state = state;
    return Visit([&](IqoFdtActiveX4* page) { return page->SetDTMState(state); });
}

HRESULT Functions::FireErrorDevParResponse(VARIANT paramId, BSTR error, VARIANT value) {
    return Visit([&](IqoFdtActiveX4* page) { return page->ErrorDevParResponse(paramId, error, value); });
}

HRESULT Functions::FireActiveXMessage(VARIANT id, VARIANT data) {
    return Visit([&](IqoFdtActiveX4* page) { return page->ActiveXMessage(id, data); });
}

HRESULT Functions::GetActiveXInformationByInvokeId(BSTR invokeId, LONG kind, VARIANT* info) {
    const SActiveXEntry* entry = Find(invokeId);
    const CComQIPtr<IqoFdtActiveXInfo> control(entry ? entry->control.p : nullptr);
    if (!control) return E_FAIL;
    const HRESULT result = control->GetActiveXInformation(CComVariant(kind), info);
    return FAILED(result) ? result : S_OK;
}

// --- Asking the frame -----------------------------------------------------------------------------------

HRESULT Functions::SendCloseActiveX(BSTR invokeId, VARIANT_BOOL* closed) {
    if (!closed) return E_POINTER;
    return Guarded([&]() -> HRESULT {
        const SActiveXEntry* entry = Find(invokeId);
        if (!entry) return E_FAIL;
        if (entry->flags & kInsideAnother) return S_FALSE;
        const CComQIPtr<IFdtActiveX> frame(Frame());
        VARIANT_BOOL accepted = VARIANT_TRUE;
        const HRESULT result = frame ? frame->CloseActiveXControlRequest(invokeId, &accepted) : S_OK;
        if (SUCCEEDED(result) && accepted) *closed = VARIANT_TRUE;
        return result;
    });
}

HRESULT Functions::SendOpenActiveX(LONG functionId, VARIANT_BOOL* opened) {
    if (!opened) return E_POINTER;
    return Guarded([&]() -> HRESULT {
        const CComQIPtr<IFdtActiveX> frame(Frame());
        if (!frame) return S_FALSE;
        const FunctionRecord* record = GetFunctionInfoFromId(functionId);
        const auto dtm = Neighbour<IqoFdtBaseDTM>();
        if (!record || !dtm) return E_FAIL;
        if (!(record->status & FUNCTION_ENABLED)) {
            *opened = VARIANT_TRUE;
            return S_FALSE;
        }
        CComBSTR tag;
        const HRESULT result = dtm->GetSystemTag(&tag);
        return FAILED(result)
                   ? result
                   : frame->OpenActiveXControlRequest(tag, CreateFunctionCallDoc(functionId), opened);
    });
}

HRESULT Functions::CloseAllActiveX(VARIANT_BOOL* closed) {
    std::vector<CComBSTR> functions;
    for (const SActiveXEntry& entry : m_open)
        if (!(entry.flags & kInsideAnother)) functions.push_back(entry.invokeId);
    for (const CComBSTR& invokeId : functions) {
        if (!Find(invokeId)) continue;  // closed with the one before
        VARIANT_BOOL accepted = VARIANT_FALSE;
        const HRESULT result = SendCloseActiveX(invokeId, &accepted);
        if (FAILED(result)) return result;
        if (!accepted) return E_FAIL;
    }
    *closed = VARIANT_TRUE;
    return S_OK;
}
