// How the object comes to be and ends, and what its parts have in common.

#include "toolkit/include/TableDevice.h"
#include "toolkit/include/qoFDT_Log.h"
#include "toolkit/include/qoFDT_ValueLists.h"

namespace {

// The settings of the registry. Once on, the log stays on.
void StartLog(const DtmProfile& profile) {
    LogSettings settings;
    settings.enabled = IsLogEnabled();
    settings.fileName = profile.logFile;
    settings.debugPrefix = std::string(profile.product) + ": ";
    // Without an entry the folder stays as LogSettings presets it.
    if (const std::string folder = ReadFileSetting(profile, "LoggingPath"); !folder.empty())
        settings.folder = folder;
    HKEY key = nullptr;
    if (RegOpenKeyExA(HKEY_LOCAL_MACHINE, profile.registryKey, 0, KEY_READ, &key) == ERROR_SUCCESS) {
        // Zeroed because the value may be shorter than the four bytes tested below. All four
        // count: a DWORD of 256 is stored as 0, 1, 0, 0 and switches the log on as well.
        BYTE number[10] = {};
        DWORD size = sizeof number;
        if (RegQueryValueExA(key, "CommLogging", nullptr, nullptr, number, &size) == ERROR_SUCCESS &&
            (number[0] | number[1] | number[2] | number[3]))
            settings.enabled = true;
        RegCloseKey(key);
    }
    // The settings are handed over even when the log is off, and before BeginLogFile, which needs
    // them.
    SetLogSettings(settings);
    if (!settings.enabled) return;
    BeginLogFile();
    for (const char* line : profile.startBanner) WriteLogA(line);
}

}  // namespace

TableDevice::TableDevice(const DtmProfile& profile) : m_profile(profile), m_protocol(profile) {}

TableDevice::~TableDevice() = default;

// Each caller gets the IUnknown of the same base, the one AnswerDevice hands out too, so comparing
// pointers tells whether two are the same object.
IUnknown* TableDevice::GetControllingUnknown() {
    return static_cast<IDtmDevice*>(this);
}

// Compares with the interface of the profile, which is known only at run time. S_FALSE lets ATL go
// on with the next entry of its interface map.
HRESULT TableDevice::AnswerDevice(void* object, REFIID iid, void** out, DWORD_PTR) {
    auto* dtm = static_cast<TableDevice*>(object);
    if (iid != IID_IUnknown && iid != IID_IDispatch && iid != dtm->Profile().deviceInterface) return S_FALSE;
    IDtmDevice* device = dtm;
    device->AddRef();
    *out = device;
    return S_OK;
}

// The check is switched off before the delay ends and on after it has begun, so the order depends
// on the direction.
HRESULT TableDevice::CallSetDelaySaveRequest(LONG delay) {
    if (!delay) SetDelayRelCheck(false);
    const HRESULT result = SetDelaySaveRequest(delay != 0);
    if (delay) SetDelayRelCheck(true);
    return result;
}

// The log starts first so that later steps can write to it. The registry functions and the lists
// follow only when the base has succeeded.
HRESULT TableDevice::FinalConstruct() {
    return Guarded([&] {
        StartLog(Profile());
        AddBuiltInFunctions();
        const HRESULT result = CqoFDT_BaseDTMImpl::FinalConstruct();
        if (FAILED(result)) return result;
        CreateFunctionsFromRegistry();
        CreateTransferList(u"UploadList", tables::Read);
        CreateTransferList(u"DownloadList", tables::Write);
        return S_OK;
    });
}

void TableDevice::CreateTransferList(const char16_t* name, tables::Service service) {
    const CComVariant list(name), none;
    CComVariant members;
    for (const DWORD id : ::TransferList(Profile().device(), service))
        AppendVariantToArray(CComVariant(id), &members);
    VARIANT_BOOL done = VARIANT_FALSE;
    CreateList(list, none, none, none, &done);
    // Without members the list still exists, but empty.
    if (done && members.vt != VT_EMPTY) AddToList(list, members, &done);
}

void TableDevice::FinalRelease() {
    // Their holds need the whole object.
    m_actions.Clear();
    m_handedOver.reset();
    m_running.clear();
    // Comes last, so that lines written while the actions are released stand before the banner.
    for (const char* line : Profile().stopBanner) WriteLogA(line);
}
