// What the frame asks for while the DTM runs: its language, its functions, its label.

#include "toolkit/dtm/FdtMethod.h"
#include "toolkit/dtm/qoFDT_BaseDTMImpl.h"
#include "toolkit/include/CommonParameters.h"
#include "toolkit/include/PageMessages.h"
#include "toolkit/include/ToolkitMessages.h"
#include "toolkit/include/interfaces/Translation.h"
#include "toolkit/xml/qoFDT_XmlFunctions.h"

using Dtm = CqoFDT_BaseDTMImpl;

HRESULT Dtm::GetSystemTag(BSTR* systemTag) {
    return systemTag ? m_systemTag.CopyTo(systemTag) : E_INVALIDARG;
}

HRESULT Dtm::GetCurLanguageId(LCID* languageId) {
    if (!languageId) return E_INVALIDARG;
    *languageId = m_languageId;
    return S_OK;
}

HRESULT Dtm::SetLanguage(LONG languageId, VARIANT_BOOL* result) {
    const DtmStates allowed = StatesFrom(m_frame121 ? dsNEWENABLED : dsRUNNING, dsONLINE);
    return FdtMethod(*this, result, {E_POINTER, allowed}, [&]() -> HRESULT {
        LCID language = static_cast<LCID>(languageId);
        if (language == m_languageId) return S_OK;
        const auto translation = Neighbour<IqoFdtDtmTranslation>();
        VARIANT_BOOL selected = VARIANT_FALSE;
        if (!translation) {
            if (language != GetDefaultLanguageId()) return S_FALSE;
        } else if (FAILED(translation->OnSetLanguage(language, &selected)) || !selected) {
            language = kDefaultLanguage;
            const HRESULT fallback = translation->OnSetLanguage(language, &selected);
            if (FAILED(fallback)) return fallback;
            if (!selected) return S_FALSE;
        }
        m_languageId = language;
        if (const auto texts = Neighbour<IqoFdtTranslationEvent>(); texts) texts->OnLanguageChanged(language);
        Broadcast(CComVariant(AXM_LANGUAGE), CComVariant(language));
        if (m_eDtmState != dsNEWENABLED) SendThreadEvent(ETM_FRAMEEVENT_FUNCTIONCHANGED, CComVariant());
        return language == static_cast<LCID>(languageId) ? S_OK : kDoneButFalse;
    });
}

HRESULT Dtm::GetFunctions(BSTR operationPhase, BSTR* functions) {
    if (!functions) return E_INVALIDARG;
    if (!operationPhase) return S_FALSE;
    return FromFrame([&] {
        if (m_eDtmState < dsRUNNING) {
            *functions = CComBSTR(u"").Detach();
            return S_FALSE;
        }
        *functions = nullptr;
        const CComPtr<IXMLDOMDocument2> document = LoadXMLDocument(operationPhase);
        CComBSTR phase, entries;
        if (!document || FAILED(GetXmlNodeText(&phase, document, u"FDT/@operationPhase"))) return S_FALSE;
        m_operationPhase = OperationPhaseFromText(phase.View()).value_or(m_operationPhase);
        if (FAILED(FunctionContainer().GetActiveXFunctionList(&entries))) return S_FALSE;
        constexpr UINT kFunctionsText = 966;
        CComBSTR text(
            u"<?xml version=\"1.0\"?> <FDT xmlns=\"x-schema:DTMFunctionsSchema.xml\" "
            u"xmlns:fdt=\"x-schema:FDTDataTypesSchema.xml\" "
            u"xmlns:appId=\"x-schema:FDTApplicationIdSchema.xml\">"
            u"<Functions label=\"");
        text += XmlEscaped(LoadUserMessage(GetControllingUnknown(), kFunctionsText).View());
        text += u"\" fdt:name=\"\" help=\"\">";
        text += entries.Length() ? entries.View() : u" ";
        text += u"</Functions></FDT>";
        *functions = text.Detach();
        return S_OK;
    });
}

HRESULT Dtm::InvokeFunctionRequest(BSTR invokeId, BSTR functionCall, VARIANT_BOOL* result) {
    const DtmStates allowed = StatesFrom(dsCONFIGURED, dsONLINE);
    return FdtMethod(*this, result, {E_POINTER, allowed, 2}, [&] {
        LONG id = 0;
        if (FAILED(FunctionContainer().GetFunctionCallId(functionCall, &id))) return S_FALSE;
        const FunctionRecord* record = FunctionContainer().GetFunctionInfoFromId(id);
        if (!record || !record->handler) return S_FALSE;
        const FunctionRecord function = *record;  // the menu may change while it runs
        WriteAuditTrail(function.name.c_str(), "");
        const HRESULT done = function.handler();
        if (const CComQIPtr<IDtmEvents> frame(m_pFrame); frame)
            frame->OnInvokedFunctionFinished(invokeId, SUCCEEDED(done) ? VARIANT_TRUE : VARIANT_FALSE);
        return S_OK;
    });
}

HRESULT Dtm::PrivateDialogEnabled(VARIANT_BOOL enabled, VARIANT_BOOL* result) {
    return FdtMethod(*this, result, {E_INVALIDARG, StatesFrom(dsCONFIGURED, dsONLINE)}, [&] {
        m_privateDialogs = enabled != VARIANT_FALSE;
        Broadcast(CComVariant(AXM_PRIVATE_DIALOGS), CComVariant(m_privateDialogs));
        return S_OK;
    });
}

HRESULT Dtm::SystemGuiLabel(BSTR text, VARIANT_BOOL* result) {
    return FdtMethod(*this, result, {E_INVALIDARG}, [&]() -> HRESULT {
        if (!text) return E_INVALIDARG;
        const CComPtr<IXMLDOMDocument2> document = LoadXMLDocument(text);
        if (!document) return S_FALSE;
        CComBSTR label;
        if (FAILED(GetXmlNodeText(&label, document, u"//SystemGuiLabel/@fdt:systemGuiLabel"))) return S_OK;
        return ParameterHandler().SetParameterValue(CComVariant(common::FrameLabel), CComVariant(label));
    });
}
