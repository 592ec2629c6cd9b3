// Errors and progress for the frame's user, texts, and messages to channels and pages.

#include <cstdarg>

#include "toolkit/dtm/qoFDT_BaseDTMImpl.h"
#include "toolkit/include/DtmProfile.h"
#include "toolkit/include/ToolkitMessages.h"
#include "toolkit/include/interfaces/Channels.h"
#include "toolkit/thread/Workers.h"

using Dtm = CqoFDT_BaseDTMImpl;

// Channels come first; if they fail, the pages do not get the message.
HRESULT Dtm::Broadcast(VARIANT id, VARIANT data) {
    // Keeps the object alive should a receiver drop the last outside reference during the calls.
    const CComPtr<IUnknown> alive(GetControllingUnknown());
    if (const auto channels = Neighbour<IqoFdtChannelContainer4>(); channels) {
        const HRESULT result = channels->Broadcast(id, data);
        if (FAILED(result)) return result;
    }
    return FunctionContainer().FireActiveXMessage(id, data);
}

// --- Errors ---------------------------------------------------------------------------------------------

void Dtm::ReportError(const char* format, ...) {
    // Counted in UTF-16 units after formatting: a text of 5000 units loses its last 905.
    constexpr size_t kLongest = 4095;
    if (!format || !*format) return;
    va_list arguments;
    va_start(arguments, format);
    Guarded([&] {
        std::u16string text = ToUtf16(FormatTextV(format, arguments));
        if (text.size() > kLongest) text.resize(kLongest);
        if (m_deferErrors)
            m_deferredErrors.emplace_back(text);
        else
            SendThreadEvent(ETM_FRAMEEVENT_ERRORMESSAGE, CComVariant(std::u16string_view(text)));
        return S_OK;
    });
    va_end(arguments);
}

// Ends the holding back that ReportError observes and sends the texts in the order they came.
// S_FALSE means that nothing was being held back.
HRESULT Dtm::FlushDeferredErrorMessages() {
    if (!m_deferErrors) return S_FALSE;
    // Cleared before sending, so that an error raised meanwhile goes straight out and is not added
    // to a list that nobody empties.
    m_deferErrors = false;
    for (const CComBSTR& text : std::exchange(m_deferredErrors, {}))
        SendThreadEvent(ETM_FRAMEEVENT_ERRORMESSAGE, CComVariant(text));
    return S_OK;
}

// --- Progress -------------------------------------------------------------------------------------------

HRESULT Dtm::SendProgress(BSTR text, SHORT percent, SHORT mode) {
    if (!m_pFrame) return E_FAIL;
    return Guarded([&] {
        const ProgressTexts::Text next{CComBSTR(ViewOf(text)), percent, mode};
        // Add decides whether a worker is needed. On false none is started, and the text is left
        // to m_progress, which the workers share.
        if (!m_progress->Add(next)) return S_OK;
        return StartWorker(std::make_unique<CProgressMessageWorker>(m_progress, next));
    });
}

void Dtm::ShowProgress(BSTR text, SHORT percent, bool show) {
    SendProgress(text, percent, show ? VARIANT_TRUE : VARIANT_FALSE);
}

// --- Texts ----------------------------------------------------------------------------------------------

HRESULT Dtm::TranslateBaseDtmMessage(LONG messageId, BSTR* text) {
    // The caller owns the text and has to free it.
    if (!text) return E_POINTER;
    return Guarded([&] {
        *text = GetToolkitMessage(GetControllingUnknown(), messageId).Detach();
        return S_OK;
    });
}

// The source is either a text or a resource number; both end as a new BSTR that the caller owns.
HRESULT Dtm::GetString(TextOrResource source, BSTR* text) {
    if (!text || source.IsEmpty()) return E_INVALIDARG;
    return Guarded([&]() -> HRESULT {
        char buffer[4096];
        const char* found = source.Text();
        if (source.IsResource()) {
            // LoadStringA cuts a longer text to fit the buffer, with its closing zero. It returns
            // 0 for a missing resource, which gives E_FAIL.
            if (!LoadStringA(ThisModule().Instance(), source.ResourceId(), buffer, sizeof buffer))
                return E_FAIL;
            found = buffer;
        }
        *text = CComBSTR(found).Detach();
        return S_OK;
    });
}

// --- Audit trail ----------------------------------------------------------------------------------------

HRESULT Dtm::WriteAuditTrail(const char* display, const char* descriptor) {
    // The audit trail is optional, so without one this succeeds. The descriptor goes before the
    // display text, the reverse of the parameters here.
    return Guarded([&] {
        const auto audit = Neighbour<IqoFdtAuditTrail>();
        return audit ? audit->AddFunctionEvent(CComBSTR(descriptor), CComBSTR(display)) : S_OK;
    });
}

void Dtm::AddAuditEvent(BSTR name, BSTR oldValue, BSTR newValue) {
    if (const auto audit = Neighbour<IqoFdtAuditTrail>(); audit)
        audit->AddVariableEvent(nullptr, name, oldValue, newValue);
}
