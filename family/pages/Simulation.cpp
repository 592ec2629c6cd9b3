#include "family/pages/Simulation.h"

#include "family/ParameterIds.h"
#include "family/pages/Pages.h"
#include "toolkit/include/EDD/EDD_Functions.h"
#include "toolkit/include/ValueText.h"
#include "toolkit/include/qoFDT_VariantConversion.h"

using namespace ids;

const Simulation::Quantity& Simulation::ThisQuantity() const {
    static constexpr Quantity quantities[] = {
        {pages::drucksimulation, 0, xyz_druck_loc, pressureUnits, process_decimal_point, 842},
        {pages::temperatursimulation, 0, xyz_druck_loc, temperatureUnits, process_decimal_point, 1063},
        {pages::simulation_height, 2, xyz_height_loc, heightUnits, height_decimal_point, 862},
        {pages::simulation_volume, 3, xyz_volume_loc, volumeUnits, volume_decimal_point, 863},
        {pages::simulation_weight, 4, xyz_weight_loc, weightUnits, weight_decimal_point, 864},
    };
    for (const Quantity& quantity : quantities)
        if (&quantity.page == &Model().page) return quantity;
    return quantities[0];
}

// What was simulated last stays in the field for the next time.
HRESULT Simulation::RunButtonCommand(int) {
    const Quantity& quantity = ThisQuantity();
    const PageCommands device(Dtm());
    const std::optional<EnteredValue> entered = ReadEntered(quantity.entered);
    if (!entered) return S_OK;

    const std::u16string text =
        FillPlaces(device.Text(quantity.running),
                   {TextOf(quantity, entered->value), NameOfUnit(quantity.unit, entered->unit)});
    const bool done = RunWhileShown(device.Dtm(), {text, {EndOf(device, quantity, *entered)}}, [&] {
        const CommandOutcome begun = Begin(device, quantity, *entered);
        if (begun) EndEntered(quantity.entered, *entered);
        return begun;
    });
    if (!done || AcknowledgesEnd()) device.AcknowledgeStatus();
    return S_OK;
}

// With the decimals that the device shows, and with more where the user has entered more.
std::u16string Simulation::TextOf(const Quantity& quantity, const CComVariant& number) const {
    return ExactNumberText(number.fltVal, static_cast<int>(GetOnlineValueInt(Dtm(), quantity.decimals)));
}

CommandOutcome Simulation::Begin(const PageCommands& device, const Quantity& quantity,
                                 const EnteredValue& entered) {
    const DeviceChange values[] = {{command_79_variable_code, CComVariant(quantity.variable)},
                                   {command_79_command_code, CComVariant(BYTE{1})},
                                   {command_79_unit, CComVariant(entered.unit)},
                                   {command_79_variable_value_Id, entered.value}};
    return device.Write(command_79, values);
}

RunningInDevice::End Simulation::EndOf(const PageCommands& device, const Quantity& quantity,
                                       const EnteredValue& entered) {
    const auto quality = static_cast<BYTE>(WholeNumberOf(device.Shown(pressure_status_quality)));
    return {79, FormatText("%02X00%02X", quantity.variable, static_cast<BYTE>(entered.unit)) +
                    HexOfFloat(entered.value) + FormatText("%02X", quality)};
}
