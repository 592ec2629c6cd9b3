#include "family/pages/DeviceNumber.h"

#include "family/ParameterIds.h"

using namespace ids;

bool DeviceNumberPage::Send(std::initializer_list<DWORD> numbers, DWORD command, DWORD readBack) {
    const PageCommands device(Dtm());
    if (FAILED(SelectInvalidParam())) return false;
    std::vector<std::pair<DWORD, CComVariant>> entered;
    for (const DWORD number : numbers) {
        CComVariant value;
        if (ReadParameterDisplayByID(number, &value) != S_OK) return false;
        entered.emplace_back(number, value);
    }
    for (const auto& [number, value] : entered) device.Set(number, value);
    if (device.Write(command)) return true;
    device.Tell(kTransactionFailed);
    device.Read(readBack);  // the page shows what the device has
    return false;
}

HRESULT AddressPage::RunButtonCommand(int) {
    Send({polling_address, loop_current_mode}, command_6, command_7);
    return S_OK;
}

HRESULT PreamblesPage::RunButtonCommand(int) {
    constexpr UINT kDone = 815;
    const PageCommands device(Dtm());
    if (Send({response_preambles}, command_59, command_0)) device.Tell(kDone);
    return S_OK;
}
