/*
 * Writes parameter values as an XML text and reads such texts back, edits the small XML documents
 * that single parameters carry, and translates the labels of enumerations. An import first
 * collects entries that match a known parameter in both number and text id, then checks them
 * together, and stores them while the checks of relations are held back. The "told" mark links
 * both directions: the export writes it where a value alone would mislead, and the import turns it
 * into the state of the parameter. Properties are not cached; each access parses the text in the
 * parameter's column, and a change writes the whole text back.
 */
#include <algorithm>
#include <optional>
#include <set>

#include "toolkit/device/DeviceRequests.h"
#include "toolkit/device/DeviceRules.h"
#include "toolkit/include/CommonParameters.h"
#include "toolkit/include/DeviceDescription.h"
#include "toolkit/include/DtmProfile.h"
#include "toolkit/include/Measured.h"
#include "toolkit/include/ScopeExit.h"
#include "toolkit/include/TextIds.h"
#include "toolkit/include/ToolkitMessages.h"
#include "toolkit/include/ValueText.h"
#include "toolkit/include/interfaces/Translation.h"
#include "toolkit/include/qoFDT_Text.h"
#include "toolkit/include/qoFDT_ValueLists.h"
#include "toolkit/include/qoFDT_Variant.h"
#include "toolkit/include/qoFDT_VariantConversion.h"
#include "toolkit/parameters/IncomingValues.h"
#include "toolkit/parameters/qoFDT_ParameterDocumentsImpl.h"
#include "toolkit/values/qoFDT_ArrayElements.h"
#include "toolkit/values/qoFDT_TypeNames.h"
#include "toolkit/xml/qoFDT_XmlFunctions.h"

using Documents = CqoFDT_ParameterDocumentsImpl;

namespace {

// Number of the message for an import from which not a single entry could be used. If some could,
// kOtherDeviceType is the reason reported instead.
constexpr LONG kNothingForDevice = 2015;

// The export writes this name and the import compares with it to recognise an empty value, so both
// depend on the same spelling.
CComBSTR TypeNameOf(VARTYPE type) {
    CComBSTR name;
    VarTypeToString(type, &name);
    return name;
}

// The value is escaped, the name is not. Callers pass names with tabs and blanks to line up the
// columns, which XML allows before the equals sign.
void AppendAttribute(std::u16string& document, const char16_t* name, std::u16string_view value) {
    document += name;
    document += u"=\"";
    AppendXmlEscaped(document, value);
    document += u"\" \r\n";
}

// The first match below the node whose name attribute has this value; also anywhere in its document.
CComPtr<IXMLDOMNode> FindProperty(IXMLDOMNode* properties, const OLECHAR* name) {
    CComPtr<IXMLDOMNode> property;
    for (const char16_t* path : {u"Property", u"//Property"})
        if (SelectNodeByAttribute(properties, CComBSTR(path), CComBSTR(u"name"), CComBSTR(name), &property) ==
            S_OK)
            return property;
    return nullptr;
}

// The element "PrivateProperties" of a parameter's text; an empty text has one without content.
CComPtr<IXMLDOMNode> OpenProperties(const VARIANT& text, CComPtr<IXMLDOMDocument2>& document) {
    // The document is handed to the caller along with the node, because PutPrivateProperty has to
    // write out the whole document after its change. The node is null if the text does not parse
    // or has another root element.
    CComPtr<IXMLDOMNode> properties;
    const CComBSTR xml(SysStringLen(text.bstrVal) ? ViewOf(text.bstrVal)
                                                  : u"<PrivateProperties> </PrivateProperties>");
    if (TryCreateXmlDocument(xml, &document))
        document->selectSingleNode(CComBSTR(u"PrivateProperties"), &properties);
    return properties;
}

// Nobody has told them now, except for a unit of numbers that the data set keeps: they are meant in it.
void MarkLeftOut(CqoFDT_ParameterHandlerImpl& handler, const DeviceDescription& device,
                 const std::set<DWORD>& leftOut) {
    // These are the parameters a download writes, seen with the values the handler has at this
    // moment.
    const std::set<DWORD> settings = WrittenByDownloads(device, ViewDataSet(device, &handler).variant);
    // A number counts as kept if it exists here, belongs to a download, was not left out itself
    // and is not marked as untold.
    const auto isKept = [&](DWORD id) {
        const ParInfo* own = handler.Parameters().Find(id);
        return own && settings.contains(id) && !leftOut.contains(id) && !(own->m_dwStatus & PS_NOT_TOLD);
    };
    // A unit that was left out stays told as long as one kept number is measured in it. If two
    // numbers use the unit and one was left out too, the other still holds it. An id for which
    // MeasuredIn gives nothing is marked in any case, since none_of is true for an empty range.
    for (const DWORD id : leftOut)
        if (std::ranges::none_of(MeasuredIn(&handler, id), isKept)) handler.MarkNotTold(id);
}

}  // namespace

// --- Values ---------------------------------------------------------------------------------------------

HRESULT Documents::ExportParamValuesAsXML(BSTR progressText, bool onlyDataSet, bool onlyChanged,
                                          BSTR* document) {
    // If no parameter passes the filters, the method returns S_OK and the document stays null, so
    // callers have to allow for a null text.
    if (!document) return E_POINTER;
    *document = nullptr;
    CqoFDT_ParameterHandlerImpl& handler = ParameterHandler();
    LONG count = 0;
    handler.Count(&count);
    // Determined once before the loop, as it depends on the device and the whole collection and
    // not on the single entry.
    const std::set<DWORD> startValues = StartValuesLeftToDevice(Profile().device(), handler.Parameters());
    std::u16string entries;
    for (LONG i = 0; i < count; ++i) {
        ParInfo info;
        const HRESULT result = handler.Item(i, &info);
        if (FAILED(result)) return result;
        // The two filters add up: with both set, an entry must belong to the data set and have
        // PS_CHANGED.
        if ((!onlyDataSet || info.m_bDataSet) && (!onlyChanged || info.m_dwStatus & PS_CHANGED)) {
            const VARIANT& value = *info.m_vValue.Get();
            entries += FormatText(u"<Parameter \r\n\tid    =\"%lu\" \r\n", info.m_dwId);
            AppendAttribute(entries, u"\tstr_id", info.m_bsStrId.View());
            AppendAttribute(entries, u"\tname  ", info.m_bsName.View());
            // This is the type of the value at hand, not the declared data type. An empty value is
            // thus written with the name of VT_EMPTY, and the import skips it.
            AppendAttribute(entries, u"\ttype  ", TypeNameOf(value.vt).View());
            AppendAttribute(entries, u"\tvalue ", ExactTextOf(value));
            // Nobody knows the value, or somebody has told it though it does not look so: it breaks its
            // limits, or is what a new data set begins with.
            const bool isUntold = info.m_dwStatus & PS_NOT_TOLD;
            // Ordinary values get no mark at all. An untold one gets "0", even if it looks fine,
            // and one that breaks its limits or equals a start value but was told gets "1". The
            // import treats a text without any mark differently, so the mark must not be dropped
            // as redundant.
            if (isUntold || startValues.contains(info.m_dwId) ||
                !IsPossibleValue(&handler, info.m_dwId, value))
                AppendAttribute(entries, u"\ttold  ", isUntold ? u"0" : u"1");
            entries += u"/> \r\n";
        }
        // Counts skipped parameters too, so the display advances evenly over the whole collection.
        // The call with 0 after the loop ends it.
        if (progressText) handler.ShowProgressPercentValue(i, count, progressText);
    }
    if (progressText) handler.ShowProgressPercentValue(0, count, progressText);
    if (!entries.empty())
        *document = CComBSTR(u"<PARAMETERS> \r\n" + entries + u"</PARAMETERS> \r\n").Detach();
    return S_OK;
}

// S_OK means that the values were stored, though some may have been left out of a user's import.
// S_FALSE also stands for a text turned down as a whole, and E_FAIL for one that does not load or
// has no PARAMETERS element. With userChange 0 the text comes from another DTM and is taken
// completely or not at all.
HRESULT Documents::ImportParamValuesAsXML(BSTR text, BSTR progressText, DWORD userChange) {
    if (!text) return E_POINTER;
    CqoFDT_ParameterHandlerImpl& handler = ParameterHandler();
    // The optional lives until the method returns, so the count covers the early returns as well.
    std::optional<ScopedCount> takesNews;
    if (!userChange) takesNews.emplace(handler.m_takesNews);
    handler.ResetProgress();
    CComPtr<IXMLDOMDocument2> document;
    VARIANT_BOOL loaded = VARIANT_FALSE;
    HRESULT result = LoadXMLDocument(text, document, &loaded);
    if (FAILED(result)) return result;
    if (!loaded || !XmlNodeExists(document, u"PARAMETERS")) return E_FAIL;

    // The libraries number their parameters differently, so only the text id tells what a number means. Of
    // equal ids the first counts. What this data set does not know, a newer version may have. A whole export
    // with numbers that mean something else is another library's, even if its device is of the same type:
    // half of the settings would be missing.
    CComPtr<IXMLDOMNodeList> elements;
    result = document->selectNodes(CComBSTR(u"PARAMETERS/Parameter"), &elements);
    if (FAILED(result)) return result;
    IncomingValues values(&handler);
    // Exports have it, too, but it is the state of a page. It follows the number of points in use.
    const DWORD shownPoints = Profile().device().Tables().signals.shownPoints;
    // Known holds the ids accepted so far. Told and untold get those of them that carry a mark, so
    // an entry without one is in neither set.
    std::set<DWORD> known, told, untold;
    bool namesDevice = false, isOfOtherLibrary = false;
    CComPtr<IXMLDOMNode> element;
    while (elements->nextNode(&element) == S_OK) {
        DWORD id = 0;
        CComBSTR textId, type, value, mark;
        // Entries with an unreadable or unknown number are passed over before the text ids are
        // compared, so they do not speak for another library.
        if (FAILED(GetXmlNodeULong(&id, element, u"@id")) || !values.Knows(id) || id == shownPoints) continue;
        GetXmlNodeText(&textId, element, u"@str_id");
        GetXmlNodeText(&type, element, u"@type");
        // A value attribute that is there but empty still counts as a value, unless the type says
        // VT_EMPTY.
        const bool hadValue =
            SUCCEEDED(GetXmlNodeText(&value, element, u"@value")) && type != TypeNameOf(VT_EMPTY);
        const ParInfo* own = handler.Parameters().Find(id);
        if (!own) continue;
        // The device type is compared and then skipped, so an import does not change it. The
        // comparison uses the same exact text that the export writes.
        if (id == common::DeviceType) {  // has this number in all libraries
            namesDevice = true;
            isOfOtherLibrary |= value.View() != ExactTextOf(*own->m_vValue.Get());
            continue;
        }
        if (!hadValue) continue;
        // An entry with a foreign text id is dropped, but this alone does not reject the text. If
        // the number stands for "Damping" here and for "Unit" in the text, a short list without a
        // device type loses just this entry, while one that names its device type is turned down
        // below.
        if (textId.View() != own->m_bsStrId.View()) {
            isOfOtherLibrary = true;
            continue;
        }
        // The id is inserted before the mark is read, so a repeated entry changes neither the
        // value nor the mark of the first.
        if (!known.insert(id).second) continue;
        GetXmlNodeText(&mark, element, u"@told");
        // Only "0" means untold; other marks that are not empty count as told.
        if (mark.Length()) (mark.View() == u"0" ? untold : told).insert(id);
        values.Add(id, CComVariant(value), mark.Length() > 0);
    }
    // Up to this point nothing has been stored, so turning the text down leaves the data set as it
    // was. A text from another DTM with no known entry is not turned down here.
    if ((namesDevice && isOfOtherLibrary) || (userChange && known.empty())) {
        const LONG reason = known.empty() ? kNothingForDevice : kOtherDeviceType;
        handler.ReportParameterError(ToUtf8(GetToolkitMessage(GetControllingUnknown(), reason).View()));
        return S_FALSE;
    }
    if (progressText) handler.ShowProgressPercentValue(1, 2, progressText);
    // Created after the first step has been shown, so each later return, early or not, takes the
    // display back.
    const ScopeExit endProgress([&] {
        if (progressText) handler.ShowProgressPercentValue(0, 2, CComBSTR(u""));
    });
    // Of an export single values count, of what another DTM tells the whole.
    const bool isMarked = !told.empty() || !untold.empty();
    CComBSTR leftOut;
    std::set<DWORD> impossible;
    // A user's import goes on without the impossible values, and the text about them is reported
    // at the end. For another DTM a single failed check turns everything down.
    if (userChange)
        leftOut = values.LeaveOutImpossible(&impossible);
    else if (!values.Check())
        return S_FALSE;
    {
        // Relations between parameters would otherwise be checked while half of the new values are
        // still missing. The guard ends with this block, after the marks are set, and does so on
        // the early return too.
        handler.SetDelayRelCheck(true);
        const ScopeExit runRelations([&] { handler.SetDelayRelCheck(false); });
        if (userChange) values.ConvertWhatTheyLack(Profile().device().Tables());
        // Start values are looked up after this, so they are judged by what has just been stored.
        // A result other than S_OK, including S_FALSE, leaves before any mark is set.
        result = values.Store();
        if (result != S_OK) return result;
        // Without any mark it is of an earlier version, where start values may be nobody's.
        if (userChange && !isMarked)
            for (const DWORD id : StartValuesLeftToDevice(Profile().device(), handler.Parameters()))
                if (known.contains(id)) untold.insert(id);
        for (const DWORD id : untold) handler.MarkNotTold(id);
        // Has to follow the loop above, because isKept looks at PS_NOT_TOLD: a number that is
        // itself untold must not hold its unit.
        if (!impossible.empty()) MarkLeftOut(handler, Profile().device(), impossible);
    }
    if (leftOut) handler.ReportParameterError(ToUtf8(leftOut.View()));
    return S_OK;
}

// --- Private properties ---------------------------------------------------------------------------------

HRESULT Documents::GetPrivateProperty(const VARIANT& id, const OLECHAR* name, VARIANT* value) {
    // A parameter without a text column gives E_NOTIMPL, one with no such property S_FALSE. S_OK
    // does not imply that a value was written, as the branch for a property with a type but no
    // value shows.
    if (!value) return E_POINTER;
    CComVariant text;
    const HRESULT result =
        ParameterHandler().GetParameterAttribute(id, CComVariant(PA_PRIVATE_PROPERTIES), &text);
    if (FAILED(result)) return result;
    if (text.vt != VT_BSTR) return E_NOTIMPL;
    if (SysStringLen(text.bstrVal) == 0) return S_FALSE;
    CComPtr<IXMLDOMDocument2> document;
    const CComPtr<IXMLDOMNode> properties = OpenProperties(text, document);
    const CComPtr<IXMLDOMNode> property = properties ? FindProperty(properties, name) : nullptr;
    if (!property) return S_FALSE;

    VARIANT_BOOL hasChildren = VARIANT_FALSE;
    property->hasChildNodes(&hasChildren);
    // A property with content is a structure of its own: the caller gets its whole XML as text,
    // and a value attribute on it is not looked at.
    if (hasChildren) {
        CComBSTR xml;
        property->get_xml(&xml);
        return CComVariant(xml).Detach(value);
    }
    // With a type alone the property is declared but has no value yet: the result is S_OK and the
    // caller's variant stays untouched. With neither attribute the entry is useless and the call
    // fails.
    if (!XmlNodeExists(property, u"@value")) return XmlNodeExists(property, u"@type") ? S_OK : E_FAIL;
    // The type for properties that do not name one. An existing type attribute that cannot be read
    // gives S_FALSE instead of falling back to this.
    CComBSTR typeName(u"VT_BSTR");
    if (XmlNodeExists(property, u"@type") && FAILED(GetXmlNodeText(&typeName, property, u"@type")))
        return S_FALSE;
    VARTYPE type = VT_EMPTY;
    StringToVarType(typeName, &type);
    return GetXmlNodeValue(property, u"@value", value, type);
}

HRESULT Documents::PutPrivateProperty(const VARIANT& id, const OLECHAR* name, const VARIANT& value) {
    CComVariant text;
    HRESULT result = ParameterHandler().GetParameterAttribute(id, CComVariant(PA_PRIVATE_PROPERTIES), &text);
    if (FAILED(result)) return result;
    if (text.vt != VT_BSTR) return E_NOTIMPL;
    CComPtr<IXMLDOMDocument2> document;
    const CComPtr<IXMLDOMNode> properties = OpenProperties(text, document);
    // A text that does not parse is left alone with S_FALSE, not replaced by a new document.
    if (!properties) return S_FALSE;

    CComVariant stored(value);
    CComPtr<IXMLDOMNode> property = FindProperty(properties, name);
    if (!property) {
        // A new property takes its type from this first value, and later values have to fit it.
        // The element goes below the root, where FindProperty looks first.
        result = AppendXmlElement(document, u"PrivateProperties", u"Property", &property);
        if (SUCCEEDED(result)) result = SetXmlAttribute(property, u"name", CComVariant(name));
        if (SUCCEEDED(result)) result = SetXmlAttribute(property, u"type", CComVariant(TypeNameOf(value.vt)));
    } else {
        // The stored type stays; it may list several, of which any will do.
        CComBSTR types;
        GetXmlNodeText(&types, property, u"@type");
        CComBSTR wanted = TypeNameOf(value.vt);
        StripCharacters(types, u" ");
        StripCharacters(wanted, u" ");
        // The bars at both ends make a name match as a whole only. Types of "VT_I4 | VT_R4" become
        // "|VT_I4|VT_R4|"; a VT_R4 value is found there and stored without conversion, while a
        // VT_BSTR is not found and must be converted.
        const std::u16string list = u"|" + std::u16string(types.View()) + u"|";
        if (types.Length() && list.find(u"|" + std::u16string(wanted.View()) + u"|") == list.npos) {
            VARTYPE type = VT_EMPTY;
            StringToVarType(types, &type);
            // A failed conversion is carried in result, so the attribute is not set and the method
            // returns before the column is written.
            result = FdtVariantChangeType(&stored, &value, type);
        }
    }
    if (SUCCEEDED(result))
        result = SetXmlAttribute(property, u"value", CComVariant(std::u16string_view(ExactTextOf(stored))));
    if (FAILED(result)) return result;
    CComBSTR xml;
    // All changes so far were made to a parsed copy. The parameter's own text is replaced by the
    // last call alone, so a failure before it leaves the old properties complete.
    result = document->get_xml(&xml);
    if (FAILED(result)) return result;
    return ParameterHandler().PutParameterAttribute(id, CComVariant(PA_PRIVATE_PROPERTIES), CComVariant(xml));
}

HRESULT Documents::GetTypeInfoSimpleAttributeValue(const VARIANT& id, const OLECHAR* name, BSTR* value) {
    CComVariant text;
    CComPtr<IXMLDOMDocument2> document;
    CComPtr<IXMLDOMNode> simple;
    // The order of the tests matters: the type is checked before the text is touched, and the text
    // is parsed before a node is looked for. Texts of up to five characters are turned down
    // without parsing. The search is compared with S_OK because a missing node gives S_FALSE,
    // which is no failing code.
    if (FAILED(ParameterHandler().GetParameterAttribute(id, CComVariant(PA_TYPE_INFORMATION), &text)) ||
        text.vt != VT_BSTR || SysStringLen(text.bstrVal) <= 5 ||
        !TryCreateXmlDocument(text.bstrVal, &document) ||
        document->selectSingleNode(CComBSTR(u"TypeInformation/Simple"), &simple) != S_OK)
        return E_FAIL;
    return GetXmlNodeText(value, simple, (u"@" + std::u16string(name)).c_str());
}

// --- Labels ---------------------------------------------------------------------------------------------

HRESULT Documents::TranslateEnumParameter(DWORD id) {
    CqoFDT_ParameterHandlerImpl& handler = ParameterHandler();
    const CComVariant paramId(id);
    CComVariant kind, list;
    HRESULT result = handler.GetParameterAttribute(paramId, CComVariant(PA_VALUE_TYPE), &kind);
    if (FAILED(result)) return result;
    // Other kinds of parameters have no labels. That is a success, so callers can run this over
    // any parameter.
    if (kind.uiVal != VALTYPE_ENUMERATION && kind.uiVal != VALTYPE_BITENUMERATION) return S_OK;
    // Without the translation neighbour the method stops here, even if the parameter has a
    // translation text of its own.
    if (!Neighbour<IqoFdtTranslation>()) return S_OK;
    result = handler.GetParameterAttribute(paramId, CComVariant(PA_ENUM_RANGE), &list);
    if (FAILED(result)) return result;
    // The answer of TranslateEnumEntry is ignored on purpose of the list: an entry without
    // translation keeps its label and the others are still replaced.
    const HRESULT translated =
        ReplaceEnumLabels(&list, [&](LONG entry, CComBSTR& label) { TranslateEnumEntry(id, entry, label); });
    if (FAILED(translated)) return translated;
    return handler.PutParameterAttribute(paramId, CComVariant(PA_ENUM_RANGE), list);
}

// From the parameter's own part of the translation file, else from the enumeration of the same id.
bool Documents::TranslateEnumEntry(DWORD id, LONG entry, CComBSTR& label) {
    // The label is assigned just where a text was found, so the caller's label survives a false
    // result.
    CComVariant fragment;
    CComPtr<IXMLDOMDocument2> document;
    CComBSTR text;
    ParameterHandler().GetParameterAttribute(CComVariant(id), CComVariant(PA_TRANSLATION), &fragment);
    if (fragment.vt == VT_BSTR && SysStringLen(fragment.bstrVal) &&
        TryCreateXmlDocument(fragment.bstrVal, &document)) {
        // For parameter 17 and entry 2 the path asks for the EnumerationEntry with id "2" inside
        // the Enumeration with id "17". An empty text found there does not count, and the search
        // goes on with the translation neighbour.
        const std::u16string path =
            FormatText(u"//Enumeration[@id=\"%u\"]/EnumerationEntry[@id=\"%d\"]/Label/locale", id, entry);
        if (SUCCEEDED(GetNodeTextByXPath(document, path.c_str(), &text)) && text.Length()) {
            label = text;
            return true;
        }
    }
    const auto translation = Neighbour<IqoFdtTranslation>();
    VARIANT_BOOL found = VARIANT_FALSE;
    const CComBSTR path(FormatText(
        u"localization/DTM/EnumerationList/Enumeration[@id=\"%u\"]/EnumerationEntry[@id=\"%d\"]", id, entry));
    if (!translation || FAILED(translation->Translate(path, &text, &found)) || !found) return false;
    label = text;
    return true;
}
