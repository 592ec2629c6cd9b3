#include "toolkit/include/DtmRegistration.h"

#include "toolkit/include/DeviceDescription.h"
#include "toolkit/include/ToolkitMessages.h"

HRESULT AnnounceDtmChange(BOOL) {
    UUID flag;
    const LONG status = UuidCreate(&flag);
    HKEY key = nullptr;
    if ((status != RPC_S_OK && status != RPC_S_UUID_LOCAL_ONLY) ||
        RegCreateKeyExA(HKEY_LOCAL_MACHINE, "SOFTWARE\\FDT\\DTMCatalogUpdates", 0, nullptr,
                        REG_OPTION_NON_VOLATILE, KEY_READ | KEY_WRITE, nullptr, &key,
                        nullptr) != ERROR_SUCCESS)
        return S_OK;
    const auto write = [key](const char* name, const std::string& text) {
        RegSetValueExA(key, name, 0, REG_SZ, reinterpret_cast<const BYTE*>(text.c_str()),
                       static_cast<DWORD>(text.size() + 1));
    };
    write("ModificationFlag", GuidToText(flag, true));
    write("ModificationComment", "");
    RegCloseKey(key);
    return S_OK;
}

HRESULT RegisterTables(BOOL registering, const DtmProfile& profile,
                       std::span<const pages::PageEntry> entries) {
    if (registering) {
        std::vector<std::string> faults = FaultsOf(profile.device().Tables());
        if (faults.empty() && !entries.empty()) faults = FaultsOf(profile, entries);
        for (const std::string& fault : faults) OutputDebugStringA(fault.c_str());
        if (!faults.empty()) return E_FAIL;
    }
    return AnnounceDtmChange(registering);
}

LibraryResources::LibraryResources(std::span<const ResourceString> texts,
                                   std::span<const ResourceData> documents) {
    static const char here = 0;
    const HMODULE module = ModuleFromAddress(&here);
    AddModuleResources(module, EngineTexts(), StatusPictures());
    AddModuleResources(module, texts, documents);
}
