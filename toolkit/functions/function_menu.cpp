#include "toolkit/functions/FunctionMenu.h"

#include "toolkit/xml/qoFDT_XmlFunctions.h"

namespace {

struct ApplicationId {
    LONG id;
    const char16_t* name;
};
constexpr ApplicationId kApplicationIds[] = {
    {1, u"fdtAdjustSetValue"},       {2, u"fdtAssetManagement"}, {3, u"fdtAuditTrail"},
    {4, u"fdtConfiguration"},        {5, u"fdtDiagnosis"},       {6, u"fdtForce"},
    {7, u"fdtManagement"},           {8, u"fdtObserve"},         {9, u"fdtOfflineCompare"},
    {10, u"fdtOfflineParameterize"}, {11, u"fdtOnlineCompare"},  {12, u"fdtOnlineParameterize"},
    {13, u"fdtMainOperation"},
};

struct OperationPhase {
    const char16_t* name;
    DWORD bit;
};
constexpr OperationPhase kOperationPhases[] = {
    {u"notSupported", 0}, {u"engineering", 1}, {u"commissioning", 2}, {u"runtime", 4}, {u"service", 8}};

std::u16string Attribute(const char16_t* nameAndSign, std::u16string_view value) {
    return u"\t" + std::u16string(nameAndSign) + u"\"" + XmlEscaped(value) + u"\" ";
}

std::u16string Status(const FunctionRecord& record, bool separator) {
    const auto bit = [&](BYTE mask) { return record.status & mask ? 1 : 0; };
    return FormatText(
        u"<Status \ttoggle =\"%d\" \tchecked =\"%d\" \tenabled =\"%d\" \thidden =\"%d\" \tseparator =\"%d\" "
        u"/>",
        bit(FUNCTION_TOGGLE), bit(FUNCTION_CHECKED), bit(FUNCTION_ENABLED), bit(FUNCTION_HIDDEN),
        separator ? 1 : 0);
}

std::u16string FunctionElement(const FunctionRecord& record, const FunctionTexts& texts) {
    const bool separator = record.type == FunctionType::Separator;
    return u"<Function " + Attribute(u"label =", texts.label.View()) +
           Attribute(u"fdt:name =", texts.name.View()) + Attribute(u"help =", texts.help.View()) +
           FormatText(u"\thasGUI =\"%d\" \tfunctionId =\"%d\" \tprintable=\"%d\" \tresizable=\"%d\"> \t",
                      record.type == FunctionType::WithWindow, record.id, record.printable,
                      record.resizable) +
           Status(record, separator) + u" </Function>";
}

std::u16string DocumentElement(const FunctionRecord& record, const FunctionTexts& texts,
                               const CComBSTR& folder) {
    std::u16string path(folder.View());
    if (!path.empty() && !path.ends_with(u'\\')) path += u'\\';
    path += ToUtf16(record.documentFile);
    std::u16string element = u"<Document " + Attribute(u"label=", texts.label.View()) +
                             Attribute(u"help=", texts.help.View()) + u"\tpath=\"" + XmlEscaped(path) +
                             u"\"> \t";
    if (!record.programName.empty())
        element += u"<OpenWith programName=\"" + XmlEscaped(ToUtf16(record.programName)) + u"\" />";
    if (!record.mimeType.empty())
        element += u"<MimeType mime-type=\"" + XmlEscaped(ToUtf16(record.mimeType)) + u"\" />";
    return element + u" </Document>";
}

}  // namespace

HRESULT GetFuncListEntryString(const FunctionRecord& record, const FunctionTexts& texts,
                               const CComBSTR& documentFolder, std::u16string* element) {
    std::u16string application;
    if (record.type == FunctionType::Standard || record.type == FunctionType::StandardGroupBegin) {
        for (const ApplicationId& known : kApplicationIds)
            if (known.id == record.applicationId)
                application = FormatText(u"<appId:ApplicationId applicationId=\"%s\"/>", known.name);
        if (application.empty()) return E_FAIL;
    }
    switch (record.type) {
        case FunctionType::WithoutWindow:
        case FunctionType::WithWindow:
        case FunctionType::Separator:
            *element = FunctionElement(record, texts);
            return S_OK;
        case FunctionType::Standard:
            *element = u"<StandardFunction " + Attribute(u"fdt:name =", texts.name.View()) +
                       Attribute(u"help =", texts.help.View()) +
                       FormatText(
                           u"\tfunctionId =\"%d\" \tprintableStandardFunction=\"%d\" "
                           u"\tresizableStandardFunction=\"%d\"> \t",
                           record.id, record.printable, record.resizable) +
                       Status(record, false) + u" \t" + application + u" </StandardFunction>";
            return S_OK;
        case FunctionType::Document:
            *element = DocumentElement(record, texts, documentFolder);
            return S_OK;
        case FunctionType::GroupBegin:
            *element = u"<Functions " + Attribute(u"label=", texts.label.View()) +
                       Attribute(u"fdt:name=", texts.name.View()) + u"\thelp=\"" +
                       XmlEscaped(texts.help.View()) + u"\"> ";
            return S_OK;
        case FunctionType::GroupEnd:
            *element = u"</Functions>";
            return S_OK;
        case FunctionType::StandardGroupBegin:
            *element = u"<StandardFunctions " + Attribute(u"fdt:name=", texts.name.View()) + u"\thelp=\"" +
                       XmlEscaped(texts.help.View()) + u"\"> " + application + u" ";
            return S_OK;
        case FunctionType::StandardGroupEnd:
            *element = u"</StandardFunctions>";
            return S_OK;
    }
    return E_FAIL;
}

CComBSTR CreateFunctionCallDoc(LONG functionId) {
    return CComBSTR(
        FormatText(u"<?xml version=\"1.0\"?> <FDT \txmlns\t\t=\"x-schema:DTMFunctionCallSchema.xml\" "
                   u"\txmlns:func\t=\"x-schema:DTMFunctionsSchema.xml\" "
                   u"\txmlns:appId\t=\"x-schema:FDTApplicationIdSchema.xml\" "
                   u"\txmlns:ops\t=\"x-schema:FDTOperationPhaseSchema.xml\"> "
                   u"\t<FDTFunctionCall func:functionId=\"%d\"/> </FDT>",
                   functionId));
}

std::optional<DWORD> OperationPhaseFromText(std::u16string_view name) {
    for (const OperationPhase& phase : kOperationPhases)
        if (name == phase.name) return phase.bit;
    return {};
}
