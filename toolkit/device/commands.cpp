// The way on which everybody sends a command and learns what became of it.

#include "toolkit/device/DeviceRules.h"
#include "toolkit/include/DeviceCommand.h"
#include "toolkit/include/EDD/EDD_Functions.h"
#include "toolkit/include/TableDevice.h"
#include "toolkit/include/qoFDT_ValueLists.h"
#include "toolkit/include/qoFDT_VariantConversion.h"
#include "toolkit/values/qoFDT_ArrayElements.h"

namespace {

// A refusal as a failure with the device's code in its low byte.
constexpr HRESULT kRefused = static_cast<HRESULT>(0x80040200);
// The two masks do not overlap, so a code can be joined to kRefused and taken out again: code 7
// travels as 0x80040207.
constexpr HRESULT kCodeBits = 0xFF;

// An object without IDtmCommands gives the default outcome, the same that Of gives for a failure
// without a device code.
CommandOutcome Send(IUnknown* dtm, DWORD parameter, IDtmCommands::Way way, std::string_view request,
                    VARIANT* value = nullptr) {
    const CComQIPtr<IDtmCommands> commands(dtm);
    if (!commands) return {};
    const CComBSTR data(request);
    // An empty request goes as null, for which SysStringLen is 0, so ExchangeWithDevice sets no
    // request data.
    return CommandOutcome::Of(
        commands->ExchangeWithDevice(parameter, way, request.empty() ? nullptr : data.m_str, value));
}

}  // namespace

HRESULT CommandOutcome::Result() const {
    if (kind == Accepted) return S_OK;
    return kind == Refused ? kRefused | code : E_FAIL;
}

// The inverse of Result. Any success code counts as accepted, S_FALSE too, so whoever returns one
// must mean that the device has taken the command.
CommandOutcome CommandOutcome::Of(HRESULT result) {
    if (SUCCEEDED(result)) return {Accepted, 0};
    if ((result & ~kCodeBits) == kRefused) return {Refused, static_cast<BYTE>(result & kCodeBits)};
    return {};
}

CommandOutcome ReadDevice(IUnknown* dtm, DWORD parameter, std::string_view request) {
    return Send(dtm, parameter, IDtmCommands::ReadAndWait, request);
}

CommandOutcome WriteDevice(IUnknown* dtm, DWORD parameter, std::string_view request) {
    return Send(dtm, parameter, IDtmCommands::WriteAndWait, request);
}

// The first change names the command, and the others travel with it in the packed list. Without
// changes there is no such address, so nothing is sent.
CommandOutcome WriteChanges(IUnknown* dtm, std::span<const DeviceChange> changes, std::string_view request) {
    if (changes.empty()) return {};
    CComVariant packed = PackChanges(changes);
    return Send(dtm, changes[0].parameter, IDtmCommands::WriteAndWait, request, &packed);
}

// Without values the packed variant stays VT_EMPTY, and ExchangeWithDevice then looks for the
// content itself.
CommandOutcome WriteCommand(IUnknown* dtm, DWORD command, std::span<const DeviceChange> values) {
    CComVariant packed = PackChanges(values);
    return Send(dtm, command, IDtmCommands::WriteAndWait, {}, &packed);
}

CComVariant PackChanges(std::span<const DeviceChange> changes) {
    CComVariant list;
    // Each change becomes three elements in a flat list: parameter, value, unit. UnpackChanges
    // counts on this order.
    for (const DeviceChange& change : changes)
        for (const CComVariant& part :
             {CComVariant(change.parameter), change.value, CComVariant(change.unit)})
            AppendVariantToArray(part, &list);
    return list;
}

std::vector<DeviceChange> UnpackChanges(DWORD parameter, const VARIANT& value) {
    if (!IsPackedChanges(value)) return {{parameter, CComVariant(value)}};
    std::vector<DeviceChange> changes;
    const ArrayElements<VARIANT> parts(value, VT_VARIANT);
    // An incomplete group at the end is dropped: of 7 elements those from 0 and 3 are taken, and 6
    // + 2 is no longer below 7.
    for (size_t i = 0; i + 2 < parts.size(); i += 3)
        changes.push_back({static_cast<DWORD>(WholeNumberOf(parts[i])), CComVariant(parts[i + 1]),
                           WholeNumberOf(parts[i + 2])});
    return changes;
}

HRESULT TableDevice::ExchangeWithDevice(ULONG parameter, LONG way, BSTR request, VARIANT* value) {
    const CComPtr<IUnknown> alive(GetControllingUnknown());
    return Guarded([&]() -> HRESULT {
        // While the DTM is not online a write would succeed without the device.
        if (State() != dsONLINE) return CommandOutcome().Result();
        // The request must be in the command before the exchange starts. Only WriteAndWait looks
        // for the write command; the other ways use the read command.
        if (SysStringLen(request)) {
            const DeviceDescription& device = Profile().device();
            const tables::Service service = way == WriteAndWait ? tables::Write : tables::Read;
            const tables::Command* command =
                device.AddressOf(parameter, service, ViewDataSet(device, this).variant).command;
            if (!command) return CommandOutcome().Result();
            HartProtocol().SetRequestData(*command, ToUtf8(ViewOf(request)));
        }
        const CComVariant id(DWORD{parameter});
        if (way == Fetch) return DirectReadDeviceParameter(id, value);

        VARIANT_BOOL done = VARIANT_FALSE;
        HRESULT result = E_INVALIDARG;
        if (way == ReadAndWait) result = BlockingReadDeviceParameter(id, &done);
        if (way == StartReading) result = ReadDeviceParameter(id, &done);
        if (way == WriteAndWait) {
            // What the caller gives comes first, then the online value, then the value of the
            // parameter. Each is asked for only while the content is still empty.
            CComVariant content = value ? CComVariant(*value) : CComVariant();
            if (content.vt == VT_EMPTY) content = GetOnlineValue(this, parameter);
            if (content.vt == VT_EMPTY) GetParameterValue(id, &content);
            result = BlockingWriteDeviceParameter(id, content, &done);
        }
        // A call can succeed without having done its work. That must not reach Of as a success.
        return SUCCEEDED(result) && !done ? CommandOutcome().Result() : result;
    });
}
