// What items there are, and reading and writing those of the data set.

#include <cmath>

#include "toolkit/device/DeviceRequests.h"
#include "toolkit/documents/DataItems.h"
#include "toolkit/documents/qoFDT_DataAccessImpl.h"
#include "toolkit/include/DeviceDescription.h"
#include "toolkit/include/DeviceWork.h"
#include "toolkit/include/DtmProfile.h"
#include "toolkit/include/Measured.h"
#include "toolkit/include/ScopeExit.h"
#include "toolkit/include/qoFDT_ValueLists.h"
#include "toolkit/include/qoFDT_Variant.h"
#include "toolkit/include/qoFDT_VariantConversion.h"
#include "toolkit/parameters/IncomingValues.h"
#include "toolkit/thread/Workers.h"
#include "toolkit/values/qoFDT_ArrayElements.h"
#include "toolkit/values/qoFDT_TypeNames.h"
#include "toolkit/xml/qoFDT_XmlFunctions.h"

using DataAccess = CqoFDT_DataAccessImpl;

namespace {

// Where a parameter is an item (ParInfo::m_dwAccess)
constexpr DWORD kOfDevice = 0x1000;
// A bit of its own, so a parameter can be an item of the device and of the data set at once;
// DescribeItems picks by one of them.
constexpr DWORD kOfDataSet = 0x2000;

// The bits of ParInfo::m_dwAux3, from the lowest
constexpr const char16_t* kItemKinds[] = {
    u"alarm",           u"analogInput",   u"analogOutput", u"computation",
    u"contained",       u"correction",    u"device",       u"diagnostic",
    u"digitalInput",    u"digitalOutput", u"discrete",     u"discreteInput",
    u"discreteOutput",  u"dynamic",       u"frequency",    u"frequencyInput",
    u"frequencyOutput", u"hart",          u"input",        u"local",
    u"localDisplay",    u"operate",       u"output",       u"sensorCorrection",
    u"service",         u"tune",
};

// Bit n stands for entry n of the list: 0x5 gives alarm and analogOutput. With no known bit set
// the item is of the kind "others", so there is at least one line.
std::u16string FormatItemKinds(DWORD kinds) {
    std::u16string lines;
    const auto add = [&](const char16_t* kind) {
        lines += FormatText(u"<ItemKind itemKind=\"%s\" />\n", kind);
    };
    for (size_t bit = 0; bit < std::size(kItemKinds); ++bit)
        if (kinds >> bit & 1) add(kItemKinds[bit]);
    if (lines.empty()) add(u"others");
    return lines;
}

// Gives an empty text where a range says nothing: for choices and Boolean values, for equal
// limits, which mean none, and for limits that cannot be written as FDT data.
std::u16string DescribeRange(const ParInfo& info, const ParLimits& limits) {
    CComBSTR lower, upper;
    if (info.m_wValueType == VALTYPE_ENUMERATION || info.m_wValueType == VALTYPE_BITENUMERATION ||
        info.m_vtDataType == VT_BOOL || VariantValuesEqual(limits.minimum, limits.maximum) ||
        CFdtVariant(limits.minimum).ToFdtDataXml(&lower) != S_OK ||
        CFdtVariant(limits.maximum).ToFdtDataXml(&upper) != S_OK)
        return {};
    return FormatText(
        u"\t<RangeDescriptions>\n\t\t<RangeDescription>\n\t\t\t<LowerRangeDescription>\n\t\t\t\t%s\n"
        u"\t\t\t</LowerRangeDescription>\n\t\t\t<UpperRangeDescription>\n\t\t\t\t%s\n"
        u"\t\t\t</UpperRangeDescription>\n\t\t</RangeDescription>\n\t</RangeDescriptions>\n",
        lower.m_str, upper.m_str);
}

}  // namespace

// Turns a value into its XML element. A failed conversion yields the error element, so the result
// always fits into an item.
std::u16string ItemContent(const VARIANT& value) {
    CComBSTR element;
    return CFdtVariant(value).ToFdtVariantXml(&element) == S_OK ? std::u16string(element.View())
                                                                : kInvalidValue;
}

// --- The list of items ----------------------------------------------------------------------------------

std::u16string DataAccess::DescribeUnit(const ParInfo& info) {
    const auto entry = [](LONG index, std::u16string_view name) {
        return FormatText(
            u"\t<UnitDescription>\n\t\t<fdt:EnumeratorEntry index=\"%d\" name=\"%s\"/>\n"
            u"\t</UnitDescription>\n",
            index, XmlEscaped(name).c_str());
    };
    const CComVariant& unit = info.m_vUnit;
    if (unit.vt == VT_BSTR && SysStringLen(unit.bstrVal)) return entry(0, ViewOf(unit.bstrVal));
    ParInfo named;
    if (unit.vt != VT_UI4 || FAILED(ParameterHandler().GetItemById(unit.ulVal, &named))) return {};
    if (named.m_dwAccess & kOfDataSet)
        return FormatText(
            u"\t<UnitDescription>\n\t\t<ItemReference fdt:idref=\"%u\"/>\n\t</UnitDescription>\n",
            unit.ulVal);
    if (named.m_vtDataType == VT_BSTR) return entry(0, ViewOf(named.m_vValue->bstrVal));
    CComVariant choice = named.m_vValue;
    LONG index = 0;
    CComBSTR label;
    if (!(named.m_wValueType & VALTYPE_ENUMERATION) || FAILED(choice.ChangeType(VT_I4))) return {};
    // A true Boolean is -1 as a variant, but the list of choices has it as 1.
    if (named.m_vtDataType == VT_BOOL && choice.lVal == VARIANT_TRUE) choice.lVal = 1;
    return FindEnumEntryByValue(named.m_vEnumRange, choice.lVal, &index, &label) ? entry(index, label.View())
                                                                                 : std::u16string();
}

// Access is written only where it departs from the usual: readAccess when the item cannot be read,
// writeAccess when it can be written.
std::u16string DataAccess::BuildDtmItemInfo(const ParInfo& info) {
    CComBSTR type;
    GetFdtTypeNameForVariantType(info.m_vtDataType, &type);
    std::u16string attributes;
    if (!info.m_bsDescription.View().empty())
        attributes += u" fdt:descriptor=\"" + XmlEscaped(info.m_bsDescription.View()) + u"\"";
    if (!(info.m_dwStatus & PS_READABLE)) attributes += u" fdt:readAccess=\"0\"";
    if (info.m_dwStatus & PS_WRITABLE) attributes += u" fdt:writeAccess=\"1\"";
    const bool isDeviceState = info.m_dwId == Profile().device().Tables().deviceState.item;
    return FormatText(
        u"<DtmItemInfo fdt:id=\"%u\" fdt:name=\"%s\" fdt:dataType=\"%s\" itemType=\"specific\" %s>\n"
        u"%s%s%s%s</DtmItemInfo>\n",
        info.m_dwId, XmlEscaped(info.m_bsName.View()).c_str(), type.m_str, attributes.c_str(),
        isDeviceState
            ? u"<fdt:SemanticInformation semanticId=\"DeviceState\" applicationDomain=\"PACTware\"/>\n"
            : u" ",
        FormatItemKinds(info.m_dwAux3).c_str(), DescribeUnit(info).c_str(),
        DescribeRange(info, LimitsOf(&ParameterHandler(), info)).c_str());
}

// Lists the parameters that have the given access bit. Locked ones and those that cannot be
// fetched are left out without an error.
CComBSTR DataAccess::DescribeItems(DWORD access) {
    std::u16string document =
        u"<?xml version=\"1.0\"?>\n<FDT xmlns=\"x-schema:DTMItemListSchema.xml\" "
        u"xmlns:fdt=\"x-schema:FDTDataTypesSchema.xml\">\n\t<DtmItemInfoList>\n";
    LONG count = 0;
    ParameterHandler().Count(&count);
    for (LONG n = 0; n < count; ++n) {
        ParInfo info;
        if (SUCCEEDED(ParameterHandler().Item(n, &info)) && info.m_dwAccess & access &&
            !(info.m_dwStatus & PS_LOCKED))
            document += BuildDtmItemInfo(info);
    }
    return CComBSTR(document + u"\t</DtmItemInfoList>\n</FDT>\n");
}

// Only sends an event to the thread and returns, so S_OK does not mean that the list exists yet.
HRESULT DataAccess::ItemListRequest(BSTR invokeId) {
    if (!SysStringLen(invokeId) || !MayChange() || State() == dsGOINGOFFLINE) return S_FALSE;
    return SendThreadEvent(ETM_DEVDATA_LIST, CComVariant(invokeId));
}

HRESULT DataAccess::ProcessItemListRequest(BSTR invokeId) {
    return Guarded([&] {
        // The list is built here, before the worker starts; the worker gets the finished text and
        // need not touch the parameters for it.
        ExecuteWorkerThread(Frame(), GetControllingUnknown(),
                            std::make_unique<COnItemListResponseWorker>(invokeId, DescribeItems(kOfDevice)));
        return S_OK;
    });
}

// --- Items of the data set ------------------------------------------------------------------------------

HRESULT DataAccess::GetItemList(BSTR* itemInformation) {
    if (!itemInformation || !MayChange()) return S_FALSE;
    return FromFrame([&] {
        *itemInformation = DescribeItems(kOfDataSet).Detach();
        return S_OK;
    });
}

// Goes through the requested items and lets the given work fill in each answer. Where the work
// returns false, or an item has no id, nothing is written for it. S_FALSE means that the request
// could not be read; a request without matching items gives S_OK and an empty list.
HRESULT DataAccess::AnswerItems(BSTR request, const char16_t* query, const ItemWork& work, BSTR* answer) {
    const CComPtr<IXMLDOMDocument2> document = LoadXMLDocument(request);
    CComPtr<IXMLDOMNodeList> items;
    if (!document || FAILED(document->selectNodes(CComBSTR(query), &items)) || !items) return S_FALSE;
    std::u16string text =
        u"<?xml version=\"1.0\"?>\n<FDT xmlns=\"x-schema:DTMItemListSchema.xml\" "
        u"xmlns:fdt=\"x-schema:FDTDataTypesSchema.xml\">\n\t<DtmItemList>\n";
    CComPtr<IXMLDOMNode> requested;
    while (items->nextNode(&requested) == S_OK) {
        CComBSTR id;
        Item item;
        if (FAILED(GetXmlNodeText(&id, requested, u"@fdt:id")) || !work(requested, item)) continue;
        // Set after the work, and only if that gave no time of its own, as StoreItem does for a
        // refused item.
        if (!item.time) item.time = GetTimeStampString();
        text += FormatText(
            u"\t<DtmItem fdt:id=\"%s\">\n\t\t<TimeStamp fdt:time=\"%s\"/>\n"
            u"\t\t<Quality  qualityBits=\"%s\"/>\n\t\t%s\t</DtmItem>\n",
            XmlEscaped(id).c_str(), XmlEscaped(item.time).c_str(), item.good ? u"good" : u"bad",
            item.content.c_str());
    }
    *answer = CComBSTR(text + u"\t</DtmItemList>\n</FDT>").Detach();
    return S_OK;
}

bool DataAccess::FindParameter(IXMLDOMNode* item, ParInfo* info) {
    DWORD id = 0;
    return SUCCEEDED(GetXmlNodeULong(&id, item, u"@fdt:id")) &&
           SUCCEEDED(ParameterHandler().GetItemById(id, info));
}

HRESULT DataAccess::Read(BSTR itemSelection, BSTR* itemList) {
    if (!SysStringLen(itemSelection) || !itemList || !MayChange() || State() == dsGOINGOFFLINE)
        return S_FALSE;
    return FromFrame([&] {
        const ItemWork read = [this](IXMLDOMNode* requested, Item& item) {
            ParInfo info;
            const bool readable = FindParameter(requested, &info) &&
                                  (info.m_dwStatus & (PS_READABLE | PS_LOCKED)) == PS_READABLE;
            // A readable value that is marked invalid is still sent, but with bad quality.
            item.good = !readable || !(info.m_dwStatus & PS_INVALID);
            item.content = readable ? ItemContent(info.m_vValue) : kInvalidValue;
            return true;
        };
        return AnswerItems(itemSelection, kSelections, read, itemList);
    });
}

// Goes through the request twice under one lock: first only the units are stored, then everything,
// and the second pass makes the answer. The units come up again there, but by then they have their
// new value.
HRESULT DataAccess::Write(BSTR itemList, BSTR* results) {
    if (!SysStringLen(itemList) || !results || !MayChange() || State() == dsGOINGOFFLINE) return S_FALSE;
    const CComPtr<IUnknown> alive(GetControllingUnknown());
    return FromFrame([&] {
        const auto dtm = Neighbour<IqoFdtBaseDTM>();
        if (!dtm || FAILED(dtm->LockDataSet(TRUE))) return S_FALSE;
        const ScopeExit unlock([&] { dtm->UnlockDataSet(); });
        dtm->SetDelaySave(CComVariant(true));
        // Scope guards run in reverse order, so the delayed saving ends while the data set is
        // still locked.
        const ScopeExit save([&] { dtm->SetDelaySave(CComVariant(false)); });
        // Units first: the values beside them are meant in the new ones.
        const CComPtr<IqoFdtParameterInfo> info = Neighbour<IqoFdtParameterInfo>();
        const ItemWork writeUnit = [&](IXMLDOMNode* requested, Item& item) {
            ParInfo unit;
            if (FindParameter(requested, &unit) && !MeasuredIn(info, unit.m_dwId).empty())
                StoreItem(requested, item);
            // Nothing is reported in this pass; the document it produces is thrown away.
            return false;
        };
        const ItemWork write = [this](IXMLDOMNode* requested, Item& item) {
            return StoreItem(requested, item);
        };
        CComBSTR unused;
        const HRESULT result = AnswerItems(itemList, kItems, writeUnit, &unused);
        return result == S_OK ? AnswerItems(itemList, kItems, write, results) : result;
    });
}

// Returns whether the item belongs in the answer, not whether it was stored: refused ones return
// true and carry an error as their content.
bool DataAccess::StoreItem(IXMLDOMNode* requested, Item& item) {
    ParInfo info;
    CFdtVariant value;
    CComPtr<IXMLDOMNode> element;
    // The error is set in advance, so that each early return below has an answer ready; only a
    // value that gets as far as storing replaces it.
    item.content = kInvalidValue;
    const bool locked = IsDataSetLocked(), busy = IsTransferRunning(&ParameterHandler());
    if (!locked || busy || !FindParameter(requested, &info) ||
        requested->selectSingleNode(CComBSTR(u"fdt:Variant"), &element) != S_OK) {
        if (!locked) item.content = kNoLock;
        // Written second, so a running transfer is reported even when the lock is missing too.
        if (busy) item.content = kBusy;
        item.good = false;
        // A refused item gets back the time that came with the request.
        GetXmlNodeText(&item.time, requested, u"TimeStamp/@fdt:time");
        return true;
    }
    // A variant that cannot be read drops the item from the answer altogether.
    if (value.FromFdtVariantXml(element) != S_OK) return false;
    const DeviceDescription& device = Profile().device();
    const tables::Variants variant = ViewDataSet(device, &ParameterHandler()).variant;
    // Besides being modifiable and not locked, the parameter must belong to the data set and must
    // not be one that only the device itself may tell.
    const bool modifiable = (info.m_dwStatus & (PS_MODIFIABLE | PS_LOCKED)) == PS_MODIFIABLE &&
                            info.m_bDataSet && !IsSaidByDeviceAlone(device, info.m_dwId, variant);
    if (!modifiable || FAILED(ConvertIncoming(value, info.m_vtDataType, &value)) ||
        !IsPossibleValue(&ParameterHandler(), info.m_dwId, value))
        return true;
    const CComVariant id(info.m_dwId);
    CComVariant stored;
    // What is measured in a unit stays the same quantity when the unit changes.
    const LONG before = WholeNumberOf(info.m_vValue), after = WholeNumberOf(value);
    const auto convert = [&](LONG from, LONG to) {
        const auto parameters = Neighbour<IqoFdtParameterInfo>();
        ConvertMeasuredValues(device.Tables(), parameters, info.m_dwId, from, to, PA_VALUE);
    };
    // Done before the new unit is stored and taken back if storing fails: for a change from 6 to 8
    // the values are converted 6 to 8, and on failure 8 to 6, so they go on matching the unit that
    // remains.
    convert(before, after);
    item.good = SUCCEEDED(ParameterHandler().SetParameterValue(id, value));
    if (!item.good) convert(after, before);
    // Read back rather than taken from the request, so the answer shows what the data set now
    // holds, after a failure too.
    ParameterHandler().GetParameterValue(id, &stored);
    item.content = ItemContent(stored);
    return true;
}
