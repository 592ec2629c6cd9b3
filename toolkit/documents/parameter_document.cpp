// The data set as the frame's parameter document, and back.

#include <iterator>
#include <unordered_map>

#include "toolkit/documents/qoFDT_DtmDocumentsImpl.h"
#include "toolkit/include/CommonParameters.h"
#include "toolkit/include/DeviceDescription.h"
#include "toolkit/include/DeviceWork.h"
#include "toolkit/include/DtmProfile.h"
#include "toolkit/include/ScopeExit.h"
#include "toolkit/include/TextIds.h"
#include "toolkit/include/ToolkitMessages.h"
#include "toolkit/include/interfaces/Channels.h"
#include "toolkit/include/interfaces/Communication.h"
#include "toolkit/include/qoFDT_Variant.h"
#include "toolkit/include/qoFDT_VariantConversion.h"
#include "toolkit/xml/qoFDT_XmlFunctions.h"

using Documents = CqoFDT_DtmDocumentsImpl;

namespace {

// Turns the data set into the frame's XML parameter document and takes such a document back.
// GetParameters formats the fixed frame of the document as text, then parses it so that
// AddExportedVariables can append the exported parameters, grouped by their paths. In the other
// direction SetParameters locks the data set and delays saving around the apply step, while
// ApplyDocument collects the document's values in an IncomingValues and stores them only after the
// device type, the values and the bus information have been accepted. Parameters are matched with
// document variables by name.
constexpr char16_t kDataTypes[] = u"x-schema:FDTDataTypesSchema.xml";
constexpr char16_t kParameterSchema[] = u"x-schema:DTMParameterSchema.xml";
constexpr const char16_t* kStorageStates[] = {u"persistent", u"transient"};
constexpr const char16_t* kDataSetStates[] = {u"default", u"validModified", u"invalidModified",
                                              u"allDataLoaded"};

// A parameter is exported with its value as text, or as a typed value.
constexpr DWORD kAsText = 0x1;
constexpr DWORD kTyped = 0x2;

// Null and empty texts both become one blank, so the result can be handed to a %s without a null
// check.
const char16_t* OrBlank(const CComBSTR& text) {
    return text.Length() ? text.m_str : u" ";
}

// The value that an exported variable brings; VT_EMPTY when it has none that can be read.
CComVariant ReadVariable(IXMLDOMNode* variable, const ParInfo& info) {
    // The typed form wins when both bits are set: access 0x3 has 0x2 in it, so fdt:Variant is read
    // and the display text is ignored. Only a parameter with kAsText alone is read from its
    // display string.
    if (info.m_dwAccess & kTyped) {
        CFdtVariant typed;
        CComPtr<IXMLDOMNode> element;
        if (variable->selectSingleNode(CComBSTR(u"fdt:Value/fdt:Variant"), &element) != S_OK ||
            typed.FromFdtVariantXml(element) != S_OK)
            return {};
        return typed;
    }
    CComBSTR text;
    if (FAILED(GetXmlNodeText(&text, variable, u"fdt:Value/fdt:Display/@string"))) return {};
    return CComVariant(text);
}

// Gives an empty name when the node is missing, which IsOfOwnDeviceType takes as "names no device
// type".
CComBSTR NameOfDeviceType(IXMLDOMNode* node, const char16_t* element) {
    CComBSTR name;
    GetXmlNodeText(&name, node, (element + std::u16string(u"/fdt:VersionInformation/@name")).c_str());
    return name;
}

}  // namespace

HRESULT Documents::GetParameters(BSTR, BSTR* document) {
    if (!document) return E_INVALIDARG;
    if (!IsConfigured()) return S_FALSE;
    return FromFrame([&]() -> HRESULT {
        CComBSTR channels, protocol, extra, deviceType;
        HRESULT result = S_OK;
        // Only one source is asked: document parts bring the channels and an extra piece, the
        // channel container brings channels alone. With neither, the channels become a blank
        // further down.
        if (const auto parts = Neighbour<IDtmDocumentParts>(); parts)
            result = parts->GetDocumentParts(&channels, &extra);
        else if (const auto container = Neighbour<IqoFdtChannelContainer4>(); container)
            result = container->PrepareXmlChannelRefs(&channels);
        if (FAILED(result)) return result;
        if (const auto bus = Neighbour<IqoFdtCommClientParameterProtocol>(); bus) {
            VARIANT_BOOL found = VARIANT_FALSE;
            result = bus->GetBusInformation(&protocol, &found);
            if (FAILED(result)) return result;
        }
        std::u16string protocolPart = OrBlank(protocol);
        protocolPart += extra.View();

        CComVariant tag;
        ParameterHandler().GetParamValue(common::Tag, &tag);
        if (tag.vt != VT_BSTR) return E_INVALIDARG;
        // The tag goes into an attribute, so it is escaped. The other pieces are inserted as
        // markup and must already be well formed.
        const std::u16string tagText = SysStringLen(tag.bstrVal) ? XmlEscaped(tag.bstrVal) : u" ";
        LONG storage = 0;
        if (const auto state = Neighbour<IqoFdtStorageState>(); state) state->GetStorageState(&storage);
        const USHORT dataSet = ParameterHandler().GetDataSetState();
        // Both numbers index the name tables, so they are checked first. Storage is signed and
        // needs the test for negatives before its cast; it stays 0, "persistent", when the object
        // has no storage state. A data set state of 1 gives "validModified", and 4 is already out
        // of range.
        if (storage < 0 || static_cast<size_t>(storage) >= std::size(kStorageStates) ||
            dataSet >= std::size(kDataSetStates))
            return E_FAIL;
        const auto dtm = Neighbour<IqoFdtBaseDTM>();
        if (dtm) dtm->GetDeviceTypeText(&deviceType);

        const CComBSTR text(
            FormatText(u"<?xml version=\"1.0\"?><FDT xmlns=\"%s\" xmlns:fdt=\"%s\" fdt:storageState=\"%s\" "
                       u"fdt:dataSetState=\"%s\">"
                       u"%s<DtmDevice fdt:tag=\"%s\">%s%s</DtmDevice></FDT>",
                       kParameterSchema, kDataTypes, kStorageStates[storage], kDataSetStates[dataSet],
                       deviceType.m_str, tagText.c_str(), OrBlank(channels), protocolPart.c_str()));
        const CComPtr<IXMLDOMDocument2> parsed = LoadXMLDocument(text);
        LONG added = 0;
        if (parsed) {
            result = AddExportedVariables(parsed, &added);
            if (FAILED(result)) return result;
        }
        // With nothing added, the text goes out as it was formatted. This also covers a text that
        // could not be parsed, and it drops groups that were created for variables which then
        // could not be added.
        if (!added) {
            *document = text.Copy();
            return S_OK;
        }
        return parsed->get_xml(document);
    });
}

HRESULT Documents::AddExportedVariables(IXMLDOMDocument2* document, LONG* added) {
    const auto dtm = Neighbour<IqoFdtBaseDTM>();
    if (!dtm) return E_NOINTERFACE;
    CComPtr<IXMLDOMNode> exported, root;
    LONG count = 0;
    ParameterHandler().Count(&count);
    for (LONG i = 0; i < count; ++i) {
        ParInfo info;
        const HRESULT result = ParameterHandler().Item(i, &info);
        if (FAILED(result)) return result;
        if (!(info.m_dwAccess & (kAsText | kTyped)) || !(info.m_dwStatus & PS_READABLE) ||
            info.m_dwStatus & PS_LOCKED)
            continue;
        // The container is made at the first parameter that passes the filter, so a DTM that
        // exports nothing gets no empty ExportedVariables element.
        if (!root) {
            HRESULT made = AppendChildElementAt(document, u"FDT/DtmDevice", u"ExportedVariables",
                                                kParameterSchema, &exported);
            if (made == S_OK)
                made = CreateChildElement(document, exported, u"fdt:DtmVariables", kDataTypes, &root);
            if (made == S_OK) made = SetXmlAttribute(root, u"name", CComVariant(u"ExportedVariables"));
            // A success code other than S_OK still means that the node was not made, so it is
            // turned into an error.
            if (made != S_OK) return FAILED(made) ? made : E_FAIL;
        }
        const CComPtr<IXMLDOMNode> group = FindVariableGroup(document, root, info.m_bsVariablePath.View());
        // A variable that cannot be added is left out and not counted; the others still follow.
        if (group && SUCCEEDED(dtm->AddDtmVariable(document, group, info))) ++*added;
    }
    return S_OK;
}

// The nested group that a path like "Device.Identification" names, made where it is missing.
CComPtr<IXMLDOMNode> Documents::FindVariableGroup(IXMLDOMDocument2* document, IXMLDOMNode* root,
                                                  std::u16string_view path) {
    CComPtr<IXMLDOMNode> group(root);
    while (!path.empty()) {
        const size_t end = path.find_first_of(u" .,:;/");
        const CComBSTR name(path.substr(0, end));
        // "Device.Identification" gives end 6, the name "Device" and the rest "Identification";
        // the next round finds no separator and empties the path. Without that case npos + 1 would
        // wrap to 0 and the loop would never end.
        path = end == path.npos ? std::u16string_view() : path.substr(end + 1);
        // Doubled or leading separators make empty names, which open no group: "A..B" is the same
        // as "A.B".
        if (name.Length() == 0) continue;
        CComPtr<IXMLDOMNode> child;
        if (SelectNodeByAttribute(group, CComBSTR(u"fdt:DtmVariables"), CComBSTR(u"name"), name, &child) !=
                S_OK &&
            (FAILED(CreateChildElement(document, group, u"fdt:DtmVariables", kDataTypes, &child)) ||
             FAILED(SetXmlAttribute(child, u"name", CComVariant(name)))))
            return nullptr;
        group = child;
    }
    return group;
}

HRESULT Documents::SetParameters(BSTR, BSTR text, VARIANT_BOOL* result) {
    if (!result) return E_INVALIDARG;
    *result = VARIANT_FALSE;
    if (!MayChange() || IsTransferRunning(&ParameterHandler())) return S_FALSE;
    return FromFrame([&] {
        const CComPtr<IUnknown> alive(GetControllingUnknown());
        const auto dtm = Neighbour<IqoFdtBaseDTM>();
        const CComPtr<IXMLDOMDocument2> document = LoadXMLDocument(text);
        if (!document || !dtm) return S_FALSE;
        // The lock is given back only if this call obtained it. Whether work may go on is decided
        // by IsDataSetLocked, not by the result of the call.
        const HRESULT locked = dtm->LockDataSet(TRUE);
        const ScopeExit unlock([&] {
            if (SUCCEEDED(locked)) dtm->UnlockDataSet();
        });
        if (!IsDataSetLocked()) return S_FALSE;
        HRESULT applied;
        {
            // The inner block ends the delay before the outer guard unlocks, so the data set is
            // still locked when SetDelaySave(false) is called.
            dtm->SetDelaySave(CComVariant(true));
            const ScopeExit release([&] { dtm->SetDelaySave(CComVariant(false)); });
            applied = dtm->ApplyParameterDocument(document);
            if (applied == S_OK) ParameterHandler().SetDataSetState(DATASET_VALID_MODIFIED);
        }
        // Only an error is reported here. S_FALSE is a refusal without a further message, and the
        // frame gets S_FALSE with FALSE for both.
        if (FAILED(applied)) dtm->ReportError("%s", ToUtf8(GetToolkitMessage(dtm, 2001).View()).c_str());
        if (applied != S_OK) return S_FALSE;
        *result = VARIANT_TRUE;
        return S_OK;
    });
}

// A document that names no device type is taken too.
bool Documents::IsOfOwnDeviceType(IXMLDOMNode* document) {
    const auto dtm = Neighbour<IqoFdtBaseDTM>();
    CComBSTR own;
    CComPtr<IXMLDOMDocument2> element;
    const CComBSTR name = NameOfDeviceType(document, u"FDT/fdt:DtmDeviceType");
    // Refuses only when both names are known and differ. If the own type cannot be found out or
    // parsed, the document is accepted.
    return !name.Length() || !dtm || FAILED(dtm->GetDeviceTypeText(&own)) ||
           !TryCreateXmlDocument(own, &element) ||
           NameOfDeviceType(element, u"fdt:DtmDeviceType").View() == name.View();
}

HRESULT Documents::ApplyDocument(IXMLDOMNode* document) {
    CqoFDT_ParameterHandlerImpl& handler = ParameterHandler();
    if (!IsOfOwnDeviceType(document)) {
        handler.ReportParameterError(
            ToUtf8(GetToolkitMessage(GetControllingUnknown(), kOtherDeviceType).View()));
        return S_FALSE;
    }
    // Values are only gathered here; nothing reaches the data set before Store at the end, so each
    // return before it leaves the parameters as they were.
    IncomingValues values(&handler);
    CComBSTR tag;
    HRESULT result = GetXmlNodeText(&tag, document, u"FDT/DtmDevice/@fdt:tag");
    if (SUCCEEDED(result)) result = ReadExportedVariables(document, &values);
    if (FAILED(result)) return result;
    values.Add(common::Tag, CComVariant(tag));
    if (!values.Check()) return S_FALSE;
    if (const auto bus = Neighbour<IqoFdtCommClientParameterProtocol>(); bus) {
        VARIANT_BOOL accepted = VARIANT_FALSE;
        // Comes after the check of the values, so that a document with bad values does not change
        // the bus information.
        result = bus->SetBusInformation(document, &accepted);
        if (FAILED(result)) return result;
        if (!accepted) return S_FALSE;
    }
    values.ConvertWhatTheyLack(Profile().device().Tables());
    return values.Store();
}

HRESULT Documents::ReadExportedVariables(IXMLDOMNode* document, IncomingValues* values) {
    CComPtr<IXMLDOMNodeList> variables;
    HRESULT result = document->selectNodes(
        CComBSTR(u"FDT/DtmDevice/ExportedVariables/fdt:DtmVariables//fdt:DtmVariable"), &variables);
    if (FAILED(result)) return result;
    std::unordered_map<std::u16string, CComPtr<IXMLDOMNode>> byName;
    CComPtr<IXMLDOMNode> variable;
    while (variables->nextNode(&variable) == S_OK) {
        CComBSTR name;
        // Groups play no part in the match. When a name occurs twice, try_emplace keeps the first
        // variable and ignores later ones.
        if (SUCCEEDED(GetXmlNodeText(&name, variable, u"@name")))
            byName.try_emplace(std::u16string(name.View()), variable);
    }
    if (byName.empty()) return S_OK;

    CqoFDT_ParameterHandlerImpl& handler = ParameterHandler();
    LONG count = 0;
    handler.Count(&count);
    for (LONG i = 0; i < count; ++i) {
        ParInfo info;
        result = handler.Item(i, &info);
        if (FAILED(result)) return result;
        // Import asks for PS_MODIFIABLE where export asks for readable and not locked, so a
        // document may hold variables that are skipped here. Parameters missing from the document,
        // or present without a value, are not added either.
        if (!(info.m_dwAccess & (kAsText | kTyped)) || !(info.m_dwStatus & PS_MODIFIABLE)) continue;
        const auto found = byName.find(std::u16string(info.m_bsName.View()));
        if (found == byName.end() || !XmlNodeExists(found->second, u"fdt:Value")) continue;
        values->Add(info.m_dwId, ReadVariable(found->second, info));
    }
    return S_OK;
}
