// The documents of the HART channel.

#include "toolkit/hart/qoFDT_HartRecords.h"

#include <iterator>

#include "toolkit/xml/qoFDT_XmlFunctions.h"

namespace {

constexpr std::u16string_view kNamespaces =
    u"<FDT xmlns=\"x-schema:FDTHARTCommunicationSchema.xml\" "
    u"xmlns:fdt=\"x-schema:FDTDataTypesSchema.xml\">\n";
constexpr std::u16string_view kConnectionHead =
    u"<?xml version=\"1.0\"?>\n<FDT xmlns=\"x-schema:FDTHARTCommunicationSchema.xml\" \n"
    u"     xmlns:fdt=\"x-schema:FDTDataTypesSchema.xml\">\n";

HRESULT ReadLongAddress(IXMLDOMNode* document, std::optional<SqoFDT_HART_LongAddress>* address) {
    address->reset();
    if (!XmlNodeExists(document, u"FDT/ConnectResponse/LongAddress")) return S_OK;
    SqoFDT_HART_LongAddress& parts = address->emplace();
    const std::pair<BYTE*, const OLECHAR*> attributes[] = {
        {&parts.m_byManufacturerId, u"FDT/ConnectResponse/LongAddress/@manufacturerId"},
        {&parts.m_byDeviceTypeId, u"FDT/ConnectResponse/LongAddress/@deviceTypeId"},
        {&parts.m_byAddress1, u"FDT/ConnectResponse/LongAddress/@address1"},
        {&parts.m_byAddress2, u"FDT/ConnectResponse/LongAddress/@address2"},
        {&parts.m_byAddress3, u"FDT/ConnectResponse/LongAddress/@address3"},
    };
    for (const auto& [value, path] : attributes) {
        const HRESULT result = GetXmlNodeByte(value, document, path);
        if (FAILED(result)) return result;
    }
    return S_OK;
}

// An attribute that may be missing.
std::optional<CComBSTR> ReadOptionalText(IXMLDOMNode* node, const OLECHAR* path) {
    CComBSTR text;
    if (!XmlNodeExists(node, path) || FAILED(GetXmlNodeText(&text, node, path))) return {};
    return text;
}

}  // namespace

// --- Connect and disconnect -----------------------------------------------------------------------------

bool HARTConnectRequestInfo::SerializeMembers() {
    const auto optional = [this]<class T>(std::optional<T>& field) {
        bool present = field.has_value();
        T value = field.value_or(T{});
        bool ok;
        if constexpr (std::is_base_of_v<CqoVAPacker, T>)
            ok = Serialize(present) && Serialize(&value);
        else
            ok = Serialize(present) && Serialize(value);
        field = present ? std::optional<T>(value) : std::nullopt;
        return ok;
    };
    return Serialize(m_bsTag) && optional(m_preambleCount) && optional(m_primaryMaster) &&
           optional(m_longFrameRequired) && optional(m_longAddress) && Serialize(m_shortAddress) &&
           optional(m_systemTag);
}

CComBSTR HARTConnectRequestInfo::ExportRequestDocument() const {
    const auto flag = [](const char16_t* name, const std::optional<bool>& value) {
        return value ? FormatText(u" %s=\"%d\"", name, *value ? 1 : 0) : std::u16string(u" ");
    };
    std::u16string document(kConnectionHead);
    document += u"    <ConnectRequest fdt:tag=\"" + XmlEscaped(m_bsTag) + u"\"";
    document += m_preambleCount ? FormatText(u" preambleCount=\"%u\"", *m_preambleCount) : u" ";
    document += flag(u"primaryMaster", m_primaryMaster);
    document += flag(u"longFrameRequired", m_longFrameRequired);
    document += m_systemTag ? u" fdt:systemTag=\"" + XmlEscaped(*m_systemTag) + u"\"" : u" ";
    document += u">\n        ";
    if (m_longAddress)
        document += FormatText(
            u"<LongAddress manufacturerId=\"%u\" deviceTypeId=\"%u\" address1=\"%u\" address2=\"%u\" "
            u"address3=\"%u\" />",
            m_longAddress->m_byManufacturerId, m_longAddress->m_byDeviceTypeId, m_longAddress->m_byAddress1,
            m_longAddress->m_byAddress2, m_longAddress->m_byAddress3);
    else
        document += u" ";
    document += FormatText(u"\n        <ShortAddress shortAddress=\"%u\" />\n</ConnectRequest>\n</FDT>",
                           m_shortAddress);
    return CComBSTR(document);
}

HRESULT HARTConnectResponseInfo::InitializeResponse(IXMLDOMNode* document) {
    HRESULT result = GetXmlNodeText(&m_bsTag, document, u"FDT/ConnectResponse/@fdt:tag");
    if (SUCCEEDED(result))
        result = GetXmlNodeByte(&m_preambleCount, document, u"FDT/ConnectResponse/@preambleCount");
    if (SUCCEEDED(result))
        result = GetXmlNodeBool(&m_primaryMaster, document, u"FDT/ConnectResponse/@primaryMaster");
    if (SUCCEEDED(result))
        result = GetXmlNodeText(&m_bsCommReference, document, u"FDT/ConnectResponse/@communicationReference");
    if (SUCCEEDED(result))
        result = GetXmlNodeByte(&m_shortAddress, document, u"FDT/ConnectResponse/ShortAddress/@shortAddress");
    return FAILED(result) ? result : ReadLongAddress(document, &m_longAddress);
}

CComBSTR ExportDisconnectRequest(BSTR communicationReference) {
    std::u16string document(kConnectionHead);
    document += u"    <DisconnectRequest communicationReference =\"" + XmlEscaped(communicationReference) +
                u"\" />\n</FDT>";
    return CComBSTR(document);
}

HRESULT ReadDisconnectResponse(IXMLDOMNode* document, BSTR* communicationReference) {
    return GetXmlNodeText(communicationReference, document,
                          u"FDT/DisconnectResponse/@communicationReference");
}

CComBSTR ExportAbort(BSTR communicationReference) {
    return CComBSTR(
        u"<FDT xmlns=\"x-schema:FDTHARTCommunicationSchema.xml\">\n<Abort communicationReference=\"" +
        XmlEscaped(communicationReference) + u"\" />\n</FDT>");
}

// --- Transactions ---------------------------------------------------------------------------------------

CComBSTR HARTTransactRequestInfo::ExportRequestDocument(BSTR communicationReference) const {
    const std::u16string reference = XmlEscaped(communicationReference);
    std::u16string document(kNamespaces);
    switch (m_service) {
        case HartService::DataExchange:
            document +=
                FormatText(u"<DataExchangeRequest commandNumber=\"%u\" communicationReference=\"%s\">\n",
                           m_commandNumber, reference.c_str());
            if (m_bsData.Length())
                document += u"<fdt:CommunicationData byteArray=\"" + XmlEscaped(m_bsData) + u"\" />\n";
            else
                document += u" ";
            document += u"\n</DataExchangeRequest>\n</FDT>";
            break;
        case HartService::Subscribe:
            document += u"<SubscribeRequest communicationReference=\"" + reference + u"\" />\n</FDT>";
            break;
        case HartService::Unsubscribe:
            document += u"<UnsubscribeRequest communicationReference=\"" + reference + u"\" />\n</FDT>";
            break;
    }
    return CComBSTR(document);
}

std::optional<SqoFDT_FDT_CommunicationError> GetCommunicationError(IXMLDOMNode* document) {
    CComPtr<IXMLDOMNode> node;
    if (document->selectSingleNode(CComBSTR(u"FDT/fdt:CommunicationError"), &node) != S_OK) return {};
    return SqoFDT_FDT_CommunicationError{ReadOptionalText(node, u"@communicationError").value_or(CComBSTR()),
                                         ReadOptionalText(node, u"@tag").value_or(CComBSTR()),
                                         ReadOptionalText(node, u"@errorCode").value_or(CComBSTR()),
                                         ReadOptionalText(node, u"@descriptor").value_or(CComBSTR())};
}

HRESULT HARTTransactResponseInfo::InitializeResponse(IXMLDOMNode* document) {
    m_error = GetCommunicationError(document);
    if (m_error) return S_OK;

    constexpr std::pair<HartService, const OLECHAR*> kElements[] = {
        {HartService::DataExchange, u"FDT/DataExchangeResponse"},
        {HartService::Subscribe, u"FDT/SubscribeResponse"},
        {HartService::Unsubscribe, u"FDT/UnsubscribeResponse"},
    };
    CComPtr<IXMLDOMNode> node;
    for (const auto& [service, path] : kElements) {
        m_service = service;
        if (document->selectSingleNode(CComBSTR(path), &node) == S_OK) break;
    }
    if (!node) return E_INVALIDARG;
    HRESULT result = GetXmlNodeText(&m_bsCommReference, node, u"@communicationReference");
    if (FAILED(result)) return result;
    if (m_bsCommReference.Length() == 0) return E_FAIL;
    if (m_service != HartService::DataExchange) return S_OK;

    result = GetXmlNodeByte(&m_commandNumber, node, u"@commandNumber");
    if (FAILED(result)) return result;
    m_data = ReadOptionalText(node, u"fdt:CommunicationData/@byteArray");
    result = GetXmlNodeByte(&m_status.m_byDeviceStatus, node, u"Status/@deviceStatus");
    if (SUCCEEDED(result))
        result =
            GetOptionalXmlNodeByte(&m_status.m_byCommunicationStatus, &m_status.m_bHasCommunicationStatus,
                                   node, u"Status/CommunicationStatus/@value");
    if (SUCCEEDED(result))
        result = GetOptionalXmlNodeByte(&m_status.m_byCommandResponse, &m_status.m_bHasCommandResponse, node,
                                        u"Status/CommandResponse/@value");
    return result;
}

CommandOutcome OutcomeOf(const HARTTransactRequestInfo& request, const HARTTransactResponseInfo* response) {
    if (!response || response->m_error || response->m_service != HartService::DataExchange) return {};
    const SqoFDT_HART_Status& status = response->m_status;
    const BYTE code = status.m_bHasCommandResponse ? status.m_byCommandResponse : BYTE{0};
    if (code && code != CommandOutcome::kDoneWithWarning) return {CommandOutcome::Refused, code};
    const bool hasData = response->m_data && response->m_data->Length();
    if (!hasData && (request.m_bRead || !status.m_bHasCommandResponse)) return {};
    return {CommandOutcome::Accepted, code};
}
