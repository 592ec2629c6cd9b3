// What the DTM says of itself: the document of its device types, and how these identify themselves on the
// bus. Both are made of templates among the library's resources.

#include <algorithm>

#include "toolkit/dtm/qoFDT_BaseDTMImpl.h"
#include "toolkit/include/DeviceWork.h"
#include "toolkit/include/DtmProfile.h"
#include "toolkit/include/interfaces/Translation.h"
#include "toolkit/system/qoFDT_Files.h"
#include "toolkit/xml/qoFDT_XmlFunctions.h"

using Dtm = CqoFDT_BaseDTMImpl;

namespace {

constexpr char16_t kDataTypes[] = u"x-schema:FDTDataTypesSchema.xml";

// Resources
constexpr WORD kInformation = 2010;
constexpr WORD kInformation121 = 2011;
constexpr WORD kIdentification = 2012;

// A text inside a query. There is no way to write one with both kinds of quotes, so nothing has that name.
std::u16string Literal(std::u16string_view text) {
    const char16_t quote = text.find(u'"') == text.npos ? u'"' : u'\'';
    if (text.find(quote) != text.npos) return u"\"\"";
    return quote + std::u16string(text) + quote;
}

HRESULT ReplaceLanguages(IXMLDOMDocument2* document, IXMLDOMNode* old, IqoFdtTranslation* translation,
                         LONG count) {
    CComPtr<IXMLDOMNode> parent, fresh, language;
    HRESULT result = old->get_parentNode(&parent);
    if (SUCCEEDED(result))
        result = document->createNode(CComVariant(LONG{NODE_ELEMENT}), CComBSTR(u"fdt:SupportedLanguages"),
                                      CComBSTR(kDataTypes), &fresh);
    for (LONG i = 0; SUCCEEDED(result) && i < count; ++i) {
        LCID id = 0;
        result = translation->GetSupportedLanguageByIndex(i, &id);
        if (SUCCEEDED(result))
            result = CreateChildElement(document, fresh, u"fdt:LanguageId", kDataTypes, &language);
        if (SUCCEEDED(result)) result = SetXmlAttribute(language, u"languageId", CComVariant(id));
    }
    return SUCCEEDED(result) ? parent->replaceChild(fresh, old, nullptr) : result;
}

}  // namespace

HRESULT Dtm::GetInformation(BSTR* information) {
    if (!information) return E_INVALIDARG;
    if (m_eDtmState < dsNEWENABLED) return S_FALSE;
    return FromFrame([&] {
        CComBSTR text;
        HRESULT result =
            GetHtmlResource(m_frame121 ? kInformation121 : kInformation, &text, ThisModule().Instance());
        if (FAILED(result)) return result;
        std::vector<std::u16string> texts{ToUtf16(Profile().version), ToUtf16(Profile().versionDate)};
        for (const char* icon : Profile().deviceIcons) texts.push_back(GetPicturePath(Profile(), icon));
        text = CComBSTR(FillDocument(text.View(), texts));
        if (m_frame121) {
            CComBSTR completed;
            result = GetDeviceTypes(text, &completed);
            if (FAILED(result)) return result;
            if (completed) text = completed;
        }
        VerifySupportedLanguages(text, information);
        return S_OK;
    });
}

// The languages of the translation file take the place of those in the document, which stays as it is when
// one of them cannot be read.
HRESULT Dtm::VerifySupportedLanguages(BSTR information, BSTR* completed) {
    if (!completed) return E_POINTER;
    *completed = nullptr;
    return Guarded([&] {
        LONG count = 0;
        const auto translation = Neighbour<IqoFdtTranslation>();
        if (translation) translation->GetSupportedLanguageCount(&count);
        CComPtr<IXMLDOMDocument2> document;
        CComPtr<IXMLDOMNodeList> elements;
        CComBSTR text;
        if (count > 0 && TryCreateXmlDocument(information, &document) &&
            SUCCEEDED(document->selectNodes(
                CComBSTR(u"FDT/DtmInfo/DtmDeviceTypes/fdt:DtmDeviceType/fdt:SupportedLanguages"),
                &elements))) {
            HRESULT result = S_OK;
            CComPtr<IXMLDOMNode> old;
            while (SUCCEEDED(result) && elements->nextNode(&old) == S_OK)
                result = ReplaceLanguages(document, old, translation, count);
            if (SUCCEEDED(result)) document->get_xml(&text);
        }
        *completed = text ? text.Detach() : CComBSTR(ViewOf(information)).Detach();
        return S_OK;
    });
}

// Adds the documents and pictures of each device type.
HRESULT Dtm::GetDeviceTypes(BSTR information, BSTR* completed) {
    if (!completed) return E_INVALIDARG;
    return Guarded([&]() -> HRESULT {
        const auto documents = Neighbour<IqoFdtExtDocument>();
        if (!documents) return S_OK;
        CComPtr<IXMLDOMDocument2> document;
        CComPtr<IXMLDOMNodeList> types;
        if (!TryCreateXmlDocument(information, &document)) return E_FAIL;
        const HRESULT result =
            document->selectNodes(CComBSTR(u"//DtmInfo/DtmDeviceTypes/fdt:DtmDeviceType"), &types);
        if (FAILED(result)) return result;
        CComPtr<IXMLDOMNode> type, target, added;
        while (types->nextNode(&type) == S_OK) {
            CComBSTR id;
            GetXmlNodeText(&id, type, u"@dtmDevTypeID");
            if (type->selectSingleNode(CComBSTR(u"fdt:DtmDocuments"), &target) != S_OK) continue;
            constexpr decltype(&IqoFdtExtDocument::GetDocuments) kKinds[] = {
                &IqoFdtExtDocument::GetDocuments, &IqoFdtExtDocument::GetDeviceBitmaps,
                &IqoFdtExtDocument::GetDeviceIcons};
            for (const auto kind : kKinds) {
                CComBSTR elements;
                if (SUCCEEDED((documents.p->*kind)(&elements, id)) && elements.Length())
                    AppendXmlFragment(target, elements, kDataTypes, &added);
            }
        }
        document->get_xml(completed);
        return S_OK;
    });
}

// Whether the information document offers a type of this name.
bool Dtm::IsOwnDeviceType(IXMLDOMNode* deviceType) {
    const auto source = Neighbour<IDtmInformation>();
    CComBSTR name, information;
    CComPtr<IXMLDOMDocument2> document;
    CComPtr<IXMLDOMNode> own;
    return source && SUCCEEDED(GetXmlNodeText(&name, deviceType, u"fdt:VersionInformation/@name")) &&
           source->GetInformation(&information) == S_OK && TryCreateXmlDocument(information, &document) &&
           SelectNodeByAttribute(document, CComBSTR(u"//fdt:DtmDeviceType/fdt:VersionInformation"),
                                 CComBSTR(u"name"), name, &own) == S_OK;
}

// --- Identification -------------------------------------------------------------------------------------

HRESULT Dtm::GetIdentTemplatePathByNodeId(IXMLDOMNode* deviceType, BSTR protocolId, BSTR* path) {
    if (!deviceType || !protocolId || !path) return E_INVALIDARG;
    return Guarded([&] {
        CComBSTR id;
        HRESULT result = GetXmlNodeText(&id, deviceType, u"//FDT/fdt:DtmDeviceType/@nodeId");
        if (FAILED(result))
            result = GetXmlNodeText(&id, deviceType, u"//FDT/fdt:DtmDeviceType/@deviceTypeId");
        if (FAILED(result)) return result;
        *path = CComBSTR(u"//qo_FdtDevTypeIdentTemplates/qo_FdtDevTypeIdentTemplate[@devTypeId=" +
                         Literal(id.View()) + u"][@busProtocolId=" + Literal(ViewOf(protocolId)) + u"]/*")
                    .Detach();
        return S_OK;
    });
}

HRESULT Dtm::GetIdentTemplatePathByName(IXMLDOMNode* deviceType, BSTR protocolId, BSTR* path) {
    if (!deviceType || !protocolId || !path) return E_INVALIDARG;
    return Guarded([&] {
        std::u16string query = u"//qo_FdtDevTypeIdentTemplates/qo_FdtDevTypeIdentTemplate";
        const std::u16string version = u"//FDT/fdt:DtmDeviceType/fdt:VersionInformation/@";
        CComBSTR name, vendor, number;
        const HRESULT result = GetXmlNodeText(&name, deviceType, (version + u"name").c_str());
        if (FAILED(result)) return result;
        query += u"[@name=" + Literal(name.View()) + u"]";
        if (SUCCEEDED(GetXmlNodeText(&vendor, deviceType, (version + u"vendor").c_str())) &&
            SUCCEEDED(GetXmlNodeText(&number, deviceType, (version + u"version").c_str())))
            query += u"[@vendor=" + Literal(vendor.View()) + u"][@version=" + Literal(number.View()) + u"]";
        *path = CComBSTR(query + u"[@busProtocolId=" + Literal(ViewOf(protocolId)) + u"]/*").Detach();
        return S_OK;
    });
}

HRESULT Dtm::GetNodeXml(IXMLDOMNode* document, BSTR path, BSTR* xml) {
    if (!document || !path || !xml) return E_INVALIDARG;
    CComPtr<IXMLDOMNode> node;
    return document->selectSingleNode(path, &node) == S_OK ? node->get_xml(xml) : E_FAIL;
}

HRESULT Dtm::GetDeviceIdentificationInformation(BSTR deviceType, BSTR protocolId, BSTR* identification) {
    if (!deviceType || !protocolId || !identification) return E_INVALIDARG;
    if (m_eDtmState < dsNEWENABLED) return S_FALSE;
    return FromFrame([&] {
        const auto refuse = [&] {
            *identification = CComBSTR(u"").Detach();
            return S_FALSE;
        };
        std::u16string braced = u"{";
        braced.append(ViewOf(protocolId)).append(u"}");
        if (!GuidFromText(braced)) return refuse();
        const CComPtr<IXMLDOMDocument2> type = LoadXMLDocument(deviceType);
        CComBSTR text;
        CComPtr<IXMLDOMDocument2> templates;
        if (type && SUCCEEDED(GetHtmlResource(kIdentification, &text, ThisModule().Instance())) &&
            TryCreateXmlDocument(text, &templates)) {
            constexpr decltype(&Dtm::GetIdentTemplatePathByName) kPaths[] = {
                &Dtm::GetIdentTemplatePathByName, &Dtm::GetIdentTemplatePathByNodeId};
            for (const auto makePath : kPaths) {
                CComBSTR path, xml;
                if (SUCCEEDED((this->*makePath)(type, CComBSTR(braced), &path)) &&
                    SUCCEEDED(GetNodeXml(templates, path, &xml)) && xml.Length()) {
                    *identification = xml.Detach();
                    return S_OK;
                }
            }
        }
        ReportError("Error when getting DTM information");
        return refuse();
    });
}
