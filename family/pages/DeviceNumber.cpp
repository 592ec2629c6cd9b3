/*
 * Sends entered numbers to the device in a single command and stores them in the data set only
 * after the device has accepted them. Both pages differ just in parameters and commands, and the
 * preambles page also reports success.
 */
#include "family/pages/DeviceNumber.h"

#include "family/ParameterIds.h"

using namespace ids;

bool DeviceNumberPage::Send(std::initializer_list<DWORD> numbers, DWORD command, DWORD readBack) {
    const PageCommands device(Dtm());
    std::vector<EnteredValue> sent;
    std::vector<DeviceChange> values;
    for (const DWORD number : numbers) {
        const std::optional<EnteredValue> entered = ReadEntered(number);
        // Nothing has been sent yet, so one wrong entry stops the whole command.
        if (!entered) return false;
        sent.push_back(*entered);
        values.push_back({number, entered->value});
    }
    if (device.Write(command, values)) {
        // Both vectors were filled in step, so index i means the same parameter.
        for (size_t i = 0; i < sent.size(); ++i) {
            device.Set(values[i].parameter, values[i].value);
            EndEntered(values[i].parameter, sent[i]);
        }
        return true;
    }
    device.Tell(kTransactionFailed);
    device.Read(readBack);  // what the DTM shows elsewhere is what the device has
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
