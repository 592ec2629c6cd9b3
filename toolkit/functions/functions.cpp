// The menu of functions: built in, from the registry, listed for the frame, called by it.

#include <algorithm>

#include "toolkit/functions/qoFDT_FunctionContainerImpl.h"
#include "toolkit/include/DeviceDescription.h"
#include "toolkit/include/DeviceWork.h"
#include "toolkit/include/DtmProfile.h"
#include "toolkit/include/interfaces/Dtm.h"
#include "toolkit/include/interfaces/Translation.h"
#include "toolkit/system/RegistryKey.h"
#include "toolkit/xml/qoFDT_XmlFunctions.h"

using Functions = CqoFDT_FunctionContainerImpl;

void Functions::AddBuiltInFunctions() {
    for (const tables::Function& function : Profile().device().Tables().functions) {
        FunctionRecord record;
        record.type = FunctionType::Standard;
        record.applicationId = static_cast<LONG>(function.applicationId);
        record.id = static_cast<LONG>(function.id);
        record.name = record.label = function.name;
        record.help = function.help;
        record.status = function.enabled ? FUNCTION_ENABLED : 0;
        record.progId = Profile().controlProgId;
        record.printable = function.printable;
        m_functions.push_back(std::move(record));
    }
}

namespace {

// Nothing for a key that names no user interface.
std::optional<FunctionRecord> ReadFunction(const RegistryKey& key, const std::string& name, LONG id) {
    const auto progId = key.Text("ProgID");
    if (!progId) return {};
    const auto read = [&key]<class Field>(const char* value, Field& field) {
        if (const auto number = key.Number(value)) field = static_cast<Field>(*number);
    };
    FunctionRecord record;
    record.id = id;
    record.name = name;
    record.label = key.Text("Label").value_or(name);
    record.help = key.Text("Help").value_or("");
    record.iconName = key.Text("IconName").value_or("");
    record.progId = *progId;
    if (const auto classId = key.Text("ClassID")) record.classId = GuidFromText(*classId);
    read("FunctionType", record.type);
    read("ApplicationID", record.applicationId);
    read("UserLevel", record.userLevel);
    read("OperationPhase", record.operationPhases);
    read("Concealed", record.concealed);
    read("Printable", record.printable);
    read("Resizeable", record.resizable);
    return record;
}

}  // namespace

void Functions::CreateFunctionsFromRegistry() {
    const std::string functions = std::string(Profile().registryKey) + "\\Functions";
    LONG id = 1;
    for (const FunctionRecord& known : m_functions) id = std::max(id, known.id + 1);
    for (const std::string& name : RegistryKey(functions).SubKeys()) {
        const RegistryKey key(functions + "\\" + name);
        const auto record = ReadFunction(key, name, id);
        if (!record) continue;
        m_functions.push_back(*record);
        const auto translation = Neighbour<IqoFdtTranslation>();
        if (const auto file = key.Text("Translation"); file && translation)
            translation->AddFunctionTranslation(id, CComBSTR(*file));
        ++id;
    }
}

const FunctionRecord* Functions::GetFunctionInfoFromId(LONG id) const {
    const auto record = std::ranges::find(m_functions, id, &FunctionRecord::id);
    return record == m_functions.end() ? nullptr : &*record;
}

HRESULT Functions::GetFunctionCallId(BSTR functionCall, LONG* id) {
    const CComPtr<IXMLDOMDocument2> document = LoadXMLDocument(functionCall);
    return document ? GetXmlNodeInt(id, document, u"FDT/FDTFunctionCall/@func:functionId") : E_FAIL;
}

CComBSTR Functions::GetFunctionString(const std::string& text, LONG functionId, const char16_t* attribute) {
    CComBSTR translated;
    VARIANT_BOOL found = VARIANT_FALSE;
    const CComBSTR path(
        FormatText(u"localization/DTM/FunctionList/Function[@id=\"%d\"]/%s", functionId, attribute));
    if (const auto translation = Neighbour<IqoFdtTranslation>(); translation)
        translation->Translate(path, &translated, &found);
    return found ? translated : CComBSTR(text);
}

HRESULT Functions::GetActiveXFunctionList(BSTR* entries) {
    if (!entries) return E_POINTER;
    *entries = nullptr;
    return Guarded([&] {
        std::u16string list;
        for (const FunctionRecord& record : m_functions) {
            const bool inPhase = (OperationPhase() & record.operationPhases) == OperationPhase();
            if (UserLevel() < record.userLevel || !inPhase || record.concealed) continue;
            const FunctionTexts texts{GetFunctionString(record.name, record.id, u"Name"),
                                      GetFunctionString(record.label, record.id, u"Label"),
                                      GetFunctionString(record.help, record.id, u"Help")};
            std::u16string element;
            if (SUCCEEDED(GetFuncListEntryString(record, texts, CComBSTR(), &element))) list += element;
        }
        if (!list.empty()) *entries = CComBSTR(list).Detach();
        return S_OK;
    });
}

HRESULT Functions::SetActiveXEnable(LONG functionId, LONG enable) {
    if (!Frame()) return S_OK;
    const auto record = std::ranges::find(m_functions, functionId, &FunctionRecord::id);
    if (record == m_functions.end()) return E_FAIL;
    record->status = enable ? record->status | FUNCTION_ENABLED : record->status & ~FUNCTION_ENABLED;
    return SendThreadEvent(ETM_FRAMEEVENT_FUNCTIONCHANGED, CComVariant());
}

HRESULT Functions::GetActiveXProgId(BSTR functionCall, BSTR* progId) {
    if (!progId) return E_POINTER;
    *progId = nullptr;
    return FromFrame([&] {
        LONG id = 0;
        if (m_state < dsNEWENABLED || FAILED(GetFunctionCallId(functionCall, &id))) return S_FALSE;
        const FunctionRecord* record = GetFunctionInfoFromId(id);
        if (!record || record->progId.empty()) return S_FALSE;
        *progId = CComBSTR(record->progId).Detach();
        return S_OK;
    });
}

HRESULT Functions::GetActiveXGuid(BSTR functionCall, BSTR* classId) {
    if (!classId) return E_POINTER;
    *classId = nullptr;
    return FromFrame([&] {
        CComBSTR progId;
        CLSID clsid;
        if (GetActiveXProgId(functionCall, &progId) != S_OK || FAILED(CLSIDFromProgID(progId, &clsid)))
            return S_FALSE;
        *classId = CComBSTR(GuidToText(clsid)).Detach();
        return S_OK;
    });
}

HRESULT Functions::GetDocumentation(BSTR functionCall, BSTR* documentation) {
    if (!documentation) return E_POINTER;
    *documentation = nullptr;
    return FromFrame([&] {
        if (m_state < dsCONFIGURED) return S_FALSE;
        LONG id = 0;
        if (UserLevel() > 1 && SUCCEEDED(GetFunctionCallId(functionCall, &id)))
            return SUCCEEDED(GetFunctionDocumentation(id, documentation)) ? S_OK : S_FALSE;
        *documentation = CComBSTR(u"").Detach();
        return S_FALSE;
    });
}
