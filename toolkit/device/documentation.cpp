// The values of the data set to be printed, under the headings of the device's tables.

#include <algorithm>

#include "toolkit/include/CommonParameters.h"
#include "toolkit/include/EDD/EDD_Functions.h"
#include "toolkit/include/TableDevice.h"
#include "toolkit/include/ToolkitMessages.h"
#include "toolkit/include/qoFDT_Log.h"
#include "toolkit/include/qoFDT_ValueLists.h"
#include "toolkit/include/qoFDT_VariantConversion.h"
#include "toolkit/xml/qoFDT_XmlFunctions.h"

using namespace tables;

namespace {

constexpr UINT kHeadingText = 947;
constexpr char kPicture[] = "Device.bmp";

}  // namespace

HRESULT TableDevice::GetFunctionDocumentation(LONG functionId, BSTR* documentation) {
    if (!documentation) return E_POINTER;
    *documentation = nullptr;
    return Guarded([&]() -> HRESULT {
        const FunctionRecord* function = GetFunctionInfoFromId(functionId);
        if (!function) return E_FAIL;
        // A function that is not for print succeeds with an empty text, unlike an unknown id,
        // which fails.
        if (!function->printable) {
            *documentation = CComBSTR(u"").Detach();
            return S_OK;
        }
        if (!HasFileSettings(Profile())) return E_FAIL;
        SYSTEMTIME now;
        // This is UTC, so around midnight the printed date can differ from the local one.
        GetSystemTime(&now);
        CComBSTR kind;
        LONG index = 0;
        // If the parameter is not there, kind stays empty and its place in the document is filled
        // with nothing.
        if (const ParInfo* info = Parameters().Find(common::DeviceKind))
            FindEnumEntryByValue(info->m_vEnumRange, 0, &index, &kind);
        const std::u16string picture = GetPicturePath(Profile(), kPicture);
        if (IsLogEnabled()) WriteLog((u"GetFunctionDocumentation: icon path: " + picture).c_str());
        const CComBSTR heading = LoadUserMessage(GetControllingUnknown(), kHeadingText);
        const std::u16string name = DeviceTypeName();
        // The texts carry no names, so their order must match the places in the document's
        // template. That is why the name stands here twice.
        const std::u16string texts[] = {
            name,
            FormatText(u"%04d-%02d-%02d", now.wYear, now.wMonth, now.wDay),
            name,
            ToUtf16(Profile().version),
            ToUtf16(Profile().versionDate),
            std::u16string(kind.View()),
            std::u16string(heading.View()),
            picture,
        };
        *documentation = CComBSTR(FillDocument(ToUtf16(Tables().documentation), texts) + DocumentVariables() +
                                  u"\t\t</DocumentVariables></FDT> ")
                             .Detach();
        return S_OK;
    });
}

std::u16string TableDevice::DocumentVariables() {
    const Variant* variant = FindVariant();
    if (!variant) return {};
    const DataSetView view = View();
    std::u16string document;
    std::vector<BYTE> open;  // the levels of the groups that are not closed yet
    // Closes the open groups at this level or deeper. With levels 0, 1 and 2 open, a new heading
    // of level 1 ends 2 and 1 and stays inside 0.
    const auto closeFrom = [&](BYTE level) {
        for (; !open.empty() && open.back() >= level; open.pop_back())
            document += u"\t\t</DocumentVariables> \n";
    };
    for (const DocumentGroup& group : variant->documentation) {
        if (!Applies(group.when, view, false)) continue;
        // This comes before the values are looked at, so a heading that is then dropped has still
        // ended the groups before it.
        closeFrom(group.level);
        struct Entry {
            DWORD id;
            UINT name;  // 0: the parameter's own
        };
        std::vector<Entry> entries;
        for (const DWORD id : group.parameters) entries.push_back({id, 0});
        const LONG points = group.countedBy ? view.number(group.countedBy, false) : 0;
        // The parameters of one point stay together: ids 200 and 210 with two points give 200,
        // 210, 201, 211. If there are names, there must be as many as ids, since both are read
        // with the same index.
        for (DWORD n = 0; static_cast<LONG>(n) < points; ++n)
            for (size_t i = 0; i < group.points.size(); ++i)
                entries.push_back(
                    {group.points.begin()[i] + n, group.names.size() ? group.names.begin()[i] + n : 0});

        // A heading without all of its parameters would tell less than the truth.
        std::u16string variables;
        // The lines are gathered in a text of their own, so that nothing reaches the document when
        // one of them fails.
        if (!std::ranges::all_of(entries, [&](const Entry& entry) {
                return AppendDocumentVariable(variables, entry.id, entry.name);
            }))
            continue;
        const CComBSTR title = LoadUserMessage(GetControllingUnknown(), group.title);
        document += FormatText(u"\t\t<DocumentVariables fdt:name=\"%s\"> \n", XmlEscaped(title).c_str());
        document += variables;
        // Only headings that were written are noted, which keeps opening and closing tags in
        // balance.
        open.push_back(group.level);
    }
    // No level is below 0, so this closes all that is left.
    closeFrom(0);
    return document;
}

// A parameter that does not exist, or not on this device, adds nothing. False when its value has no text.
bool TableDevice::AppendDocumentVariable(std::u16string& document, DWORD id, UINT nameText) {
    ParInfo info;
    // These cases return true, because a false would make the caller drop the whole heading.
    if (FAILED(Parameters().GetItemById(id, &info)) || info.m_dwStatus & PS_LOCKED ||
        !IsNamed(Tables(), id, View()))
        return true;
    CComBSTR value, unit;
    if (FAILED(FormatParameterValue(CComVariant(id), info.m_vValue, &value))) return false;
    std::u16string display(value.View());
    // The result is not looked at: without a unit the text stays empty and the value stands alone.
    GetParameterUnitText(this, id, false, &unit);
    if (unit.Length()) display += u" " + XmlEscaped(unit);
    CComBSTR name;
    if (nameText) name = LoadUserMessage(GetControllingUnknown(), nameText);
    // The parameter's own name also steps in when the text asked for turns out empty.
    if (!name.Length()) name = CComBSTR(info.m_bsName.View());
    // The name is escaped here but display is not: the unit was escaped above, and
    // FormatParameterValue already escapes its hours text. A second pass would turn "&amp;" into
    // "&amp;amp;".
    document += FormatText(u"\t\t\t<DocumentVariable fdt:name=\"%s\" fdt:display=\"%s\" />",
                           XmlEscaped(name.View()).c_str(), display.c_str());
    return true;
}
