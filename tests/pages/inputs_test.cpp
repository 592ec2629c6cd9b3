// What is typed for a button is what the device gets.

#include "Tervin Dn7/tables/Dn7Tables.h"
#include "tests/pages/page_fixture.h"
#include "tests/toolkit/fixtures/InputsOf.h"

namespace {

// clang-format off
constexpr TypedInput kInputsOfBoth[] = {
    {"menu_s_Device_NodeAddress", 4317, 4309, "15", "device.pollingAddress", "device.pollingAddress 14", 841},
    {"menu_s_Device_request_respose", 4328, 4324, "9", "device.responsePreambles",
     "device.responsePreambles 6", 822},
    {"menu_s_stromsimulation", 4371, 6066, "12.5", "loop.fixed", "loop.at4 4", 856},
};
// A row names the page, the button, the field, the text typed and the device value it must end in.
// The last two entries may be left out, as for the simulated pressure.
constexpr TypedInput kInputsOfDn7[] = {
    {"menu_s_Device_untererAbgleich", 6018, 6014, "0.015", "pressure.lowerTrim", "pressure.lowerRange 0.024", 877},
    {"menu_s_Device_obererAbgleich", 6029, 6027, "9.5", "pressure.upperTrim", "pressure.upperRange 8", 878},
    {"menu_s_drucksimulation", 4368, 6059, "0.25", "pressure.value"},
};
// Buttons and fields have the same numbers as on the pressure pages, so a number identifies a
// control only together with its page.
constexpr TypedInput kInputsOfDv7[] = {
    {"menu_s_Device_untererAbgleich_temp", 6018, 6014, "0.5", "temperature.lowerTrim"},
    {"menu_s_Device_obererAbgleich_temp", 6029, 6027, "100", "temperature.upperTrim"},
    {"menu_s_temperatursimulation", 4368, 6059, "100", "temperature.value"},
};
// clang-format on

using Inputs = InputsOf<PageTest>;

}  // namespace

TEST_F(Inputs, OfADn7ReachTheDeviceAsTheyWereTyped) {
    // Parameter 286 is the pressure unit. Its values 7 and 6 are bar and psi, as the tests of the
    // data set show.
    constexpr MeasuredQuantity kPressure{"pressure.unit", 286, 7, 6};
    Connect(kDn7);
    TryEach(kInputsOfBoth, "Dn7", kPressure, dn7::Tables());
    TryEach(kInputsOfDn7, "Dn7", kPressure, dn7::Tables());
}

TEST_F(Inputs, OfADv7ReachTheDeviceAsTheyWereTyped) {
    constexpr MeasuredQuantity kTemperature{"temperature.unit", 331, 32, 33};
    Connect(kDv7);
    // The shared rows are tried again because here they go to another transmitter, with a
    // temperature as its measured quantity.
    TryEach(kInputsOfBoth, "Dv7", kTemperature, dn7::Tables());
    TryEach(kInputsOfDv7, "Dv7", kTemperature, dn7::Tables());
}
