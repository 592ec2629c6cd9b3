// The device methods against a simulated device that means what it answers.

#include "frame/transmitters/Transmitter.h"
#include "frame/Hex.h"
#include "tests/dn7/device_fixture.h"
#include "toolkit/include/DeviceMethods.h"

namespace {

constexpr char kNoStatus[] = "0000000000000000000000000000";
// Differs from kNoStatus in a single bit, 0x40 of the second byte.
constexpr char kStatus[] = "0040000000000000000000000000";  // the converter is late

}  // namespace

// Puts a simulated transmitter behind the scripted channel. A request arrives as a command number
// and hex data, is executed as bytes, and its answer goes back as hex, so a method's effect can be
// read from the device itself afterwards.
class OnTransmitter : public Dn7Test {
protected:
    void ConnectTo(const char* name, int deviceType) {
        device = MakeTransmitter(name);
        Tell({"constant"});
        channel->answer = [this](int command, const std::string& data) -> std::optional<std::string> {
            // Logged as the command alone, or with its data behind a slash: "6" or "6/01".
            requests.push_back(std::to_string(command) + (data.empty() ? "" : "/" + data));
            const HartAnswer answer = device->Execute(static_cast<BYTE>(command), BytesFromHex(data));
            // An empty optional means silence, which is not the same as an answer without data.
            if (!answer.answered) return {};
            // The callback returns data only, so the response code is left with the channel, per
            // command, before the data is returned.
            channel->responseCodes[command] = answer.responseCode;
            return HexFromBytes(answer.data);
        };
        PlatformClock::SetSpeed(100);
        Connect(deviceType);
    }
    // The speed is set on the class and would otherwise carry over into the tests that follow.
    ~OnTransmitter() override { PlatformClock::SetSpeed(1); }

    std::string Tell(const std::vector<std::string>& words) { return device->Configure(words); }

    std::unique_ptr<Transmitter> device;
};

TEST_F(OnTransmitter, MethodsDoWhatTheySay) {
    ConnectTo("Dn7", kDn7);
    // As the location page does when it opens
    SetParamValueString(parameters, u"01", 10054);
    const struct {
        const char* method;
        std::vector<UINT> messages;
        // An empty "before" leaves the cell as it is. "after" is compared as text, exactly as the
        // device prints it.
        std::string cell, before, after;  // of the device
    } cases[] = {
        {"mth_Squawk", {814}, "device.squawk", "1", "0"},
        {"mth_CorrectLage", {818}, "pressure.value", "", "0"},
        {"mth_CorrectZeroPoint", {817}, "pressure.measured", "0.5", "12.4"},
        {"mth_fehlerspeicher_loeschen", {}, "errors.time", "412", "0"},
        {"mth_geraetezustand_quitieren", {}, "status.acknowledged", kNoStatus, kStatus},
        {"mth_configuration_flag_reset", {}, "status.device", "64", "0"},
        {"mth_warmstart", {833, 836}, "device.tag", "PT-9", "PT-9"},
        {"mth_werkdatenreset", {837, 838, 839}, "device.tag", "PT-9", "PT-4711"},
        {"pressure_pointer_reset", {}, "pressure.max", "21", "12.4"},
        {"temperature_pointer_reset", {}, "temperature.max", "61", "24.6"},
    };
    // Acknowledging is expected to take over this status: the acknowledged one starts as kNoStatus
    // and must end as kStatus.
    Tell({"set", "status.additional", kStatus});
    // All cases run on one device in this order, so effects of earlier rows remain. The tag shows
    // the difference between two of them: the warm start must keep PT-9, the reset must bring back
    // PT-4711.
    for (const auto& [method, messages, cell, before, after] : cases) {
        if (!before.empty()) Tell({"set", cell, before});
        EXPECT_EQ(RunDeviceMethod(dn7::Description(), parameters, method), S_OK) << method;
        // The messages must match in number and order; an empty list means that the method may not
        // show any.
        EXPECT_EQ(TakeMessages(), messages) << method;
        EXPECT_EQ(Tell({"show", cell}), after) << method;
    }
}
