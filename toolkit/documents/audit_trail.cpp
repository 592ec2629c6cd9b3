/*
 * Tells the frame what happened to the device data, as XML documents for its audit trail. Events
 * count only between an opened and a closed transaction: EnableTransaction asks the frame and
 * remembers its answer, and the functions for status, function and variable events do nothing
 * while none is open. Each of these builds its document and hands it to AddEvent, which adds the
 * system tag and passes it on. The frame is looked up anew each time, since it may have gone.
 */
#include "toolkit/documents/qoFDT_AuditTrailImpl.h"

#include <iterator>

#include "fdt/frame.h"
#include "toolkit/xml/qoFDT_XmlFunctions.h"

namespace {

// The caller's status number is the position here, so the order is part of the interface: 1 gives
// warning.
constexpr const char16_t* kStatusFlags[] = {u"ok", u"warning", u"error", u"invalid"};

// An attribute that is left out when there is no text.
std::u16string Optional(const char16_t* name, BSTR text) {
    // Both results begin and end with a space, so the attribute can stand in the middle of a tag
    // without running into its neighbours.
    return SysStringLen(text) ? FormatText(u" %s=\"%s\" ", name, XmlEscaped(text).c_str())
                              : std::u16string(u" ");
}

}  // namespace

// The return value tells whether the call worked, "done" whether the transaction is now as wanted.
// The frame may refuse with S_OK and "done" false.
HRESULT CqoFDT_AuditTrailImpl::EnableTransaction(VARIANT_BOOL open, VARIANT_BOOL* done) {
    if (!done) return E_UNEXPECTED;
    *done = VARIANT_FALSE;
    // Asking for the state that already holds succeeds without a word to the frame, so it does not
    // get two starts in a row.
    if (m_transactionOpen == (open != VARIANT_FALSE)) {
        *done = VARIANT_TRUE;
        return S_OK;
    }
    const CComQIPtr<IDtmAuditTrailEvents> frame(Frame());
    const auto dtm = Neighbour<IqoFdtBaseDTM>();
    if (!frame || !dtm) {
        if (!open) m_transactionOpen = false;  // the frame that it was for has gone
        return S_OK;
    }
    CComBSTR tag;
    const HRESULT result = dtm->GetSystemTag(&tag);
    if (FAILED(result)) return result;
    if (open)
        frame->OnStartTransaction(tag, done);
    else
        frame->OnEndTransaction(tag, done);
    // The flag follows the frame's answer: a refused start leaves it closed, a refused end leaves
    // it open.
    if (*done) m_transactionOpen = open != VARIANT_FALSE;
    return S_OK;
}

HRESULT CqoFDT_AuditTrailImpl::AddEvent(BSTR document) {
    // Outside a transaction an event is dropped and still counts as success, so callers need not
    // ask first.
    if (!m_transactionOpen) return S_OK;
    const CComQIPtr<IDtmAuditTrailEvents> frame(Frame());
    const auto dtm = Neighbour<IqoFdtBaseDTM>();
    if (!frame || !dtm) return E_FAIL;
    CComBSTR tag;
    const HRESULT result = dtm->GetSystemTag(&tag);
    return FAILED(result) ? result : frame->OnAuditTrailEvent(tag, document);
}

HRESULT CqoFDT_AuditTrailImpl::AddDeviceStatusEvent(BSTR descriptor, VARIANT statusFlag, VARIANT statusIndex,
                                                    BSTR statusName, BSTR statusDescriptor) {
    if (!m_transactionOpen) return S_OK;
    return Guarded([&]() -> HRESULT {
        CComVariant flag, index;
        HRESULT result = flag.ChangeType(VT_UI4, &statusFlag);
        if (FAILED(result)) return result;
        // The number becomes an index below: 3 is the last that passes, 4 gives E_FAIL.
        if (flag.ulVal >= std::size(kStatusFlags)) return E_FAIL;
        std::u16string information = u" ";
        // Without a name there is no status information, and the index is not even converted, so
        // it may then hold anything.
        if (SysStringLen(statusName)) {
            result = index.ChangeType(VT_UI4, &statusIndex);
            if (FAILED(result)) return result;
            information = FormatText(
                u"<fdt:StatusInformation readAccess=\"1\" writeAccess=\"0\">\n"
                u"\t<fdt:EnumeratorEntry index=\"%d\" name=\"%s\" %s />\n</fdt:StatusInformation>\n",
                index.ulVal, XmlEscaped(statusName).c_str(),
                Optional(u"descriptor", statusDescriptor).c_str());
        }
        return AddEvent(CComBSTR(FormatText(
            u"<?xml version=\"1.0\"?>\n<FDT xmlns          =\"x-schema:DTMAuditTrailSchema.xml\"\n"
            u"\t xmlns:fdt      =\"x-schema:FDTDataTypesSchema.xml\">\n\t<AuditTrailEvent %s >\n"
            u"\t\t<AuditTrailDeviceStatusEvent fdt:statusFlag=\"%s\">\n\t\t\t%s \n"
            u"\t\t</AuditTrailDeviceStatusEvent>\n\t</AuditTrailEvent>\n</FDT>",
            Optional(u"fdt:descriptor", descriptor).c_str(), kStatusFlags[flag.ulVal], information.c_str())));
    });
}

HRESULT CqoFDT_AuditTrailImpl::AddFunctionEvent(BSTR descriptor, BSTR display) {
    if (!m_transactionOpen) return S_OK;
    return Guarded([&] {
        return AddEvent(CComBSTR(
            FormatText(u"<?xml version=\"1.0\"?>\n<FDT xmlns          =\"x-schema:DTMAuditTrailSchema.xml\"\n"
                       u"\t xmlns:fdt      =\"x-schema:FDTDataTypesSchema.xml\">\n\t<AuditTrailEvent %s >\n"
                       u"\t\t<AuditTrailFunctionEvent fdt:display=\"%s\"/>\n\t</AuditTrailEvent>\n</FDT>",
                       Optional(u"fdt:descriptor", descriptor).c_str(), XmlEscaped(display).c_str())));
    });
}

HRESULT CqoFDT_AuditTrailImpl::AddVariableEvent(BSTR descriptor, BSTR name, BSTR oldDisplay,
                                                BSTR newDisplay) {
    // Checked before the transaction, so a missing name is an error even when nothing would be
    // sent.
    if (!name) return E_INVALIDARG;
    if (!m_transactionOpen) return S_OK;
    return Guarded([&] {
        return AddEvent(CComBSTR(FormatText(
            u"<?xml version=\"1.0\"?>\n<FDT xmlns\t\t=\"x-schema:DTMAuditTrailSchema.xml\"\n"
            u"     xmlns:fdt\t=\"x-schema:FDTDataTypesSchema.xml\">\n\t<AuditTrailEvent %s>\n"
            u"\t\t<AuditTrailVariableEvent fdt:name=\"%s\">\n\t\t\t<ChangedFrom>\n"
            u"\t\t\t\t<AuditTrailVariable fdt:display=\"%s\"/>\n\t\t\t</ChangedFrom>\n\t\t\t<ChangedTo>\n"
            u"\t\t\t\t<AuditTrailVariable "
            u"fdt:display=\"%s\"/>\n\t\t\t</ChangedTo>\n\t\t</AuditTrailVariableEvent>\n"
            u"\t</AuditTrailEvent>\n</FDT>\n",
            Optional(u"fdt:descriptor", descriptor).c_str(), XmlEscaped(name).c_str(),
            XmlEscaped(oldDisplay).c_str(), XmlEscaped(newDisplay).c_str())));
    });
}
