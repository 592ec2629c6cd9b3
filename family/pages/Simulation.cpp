#include "family/pages/Simulation.h"

#include "family/ParameterIds.h"
#include "family/pages/Pages.h"
#include "toolkit/include/EDD/EDD_Functions.h"
#include "toolkit/include/ValueText.h"
#include "toolkit/include/qoFDT_Variant.h"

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

HRESULT Simulation::SetDTMState(LONG state) {
    const CComPtr<IPropertyPage> alive(this);
    const HRESULT result = DevicePage::SetDTMState(state);
    if (state == dsONLINE && m_stillSimulated) End(PageCommands(Dtm()), EnteredValue(*m_stillSimulated));
    return result;
}

bool Simulation::End(const PageCommands& device, const EnteredValue& simulated) {
    m_stillSimulated.reset();
    const CommandOutcome ended = Simulate(device, ThisQuantity(), simulated, false);
    if (!ended) m_stillSimulated = simulated;
    return bool{ended};
}

// What was simulated last stays in the field for the next time.
HRESULT Simulation::RunButtonCommand(int) {
    const Quantity& quantity = ThisQuantity();
    const PageCommands device(Dtm());
    const std::optional<EnteredValue> entered = ReadEntered(quantity.entered);
    if (!entered) return S_OK;

    const CommandOutcome begun = Simulate(device, quantity, *entered, true);
    if (!begun) {
        // An answer may be lost although the device simulates.
        if (begun.kind == CommandOutcome::Unanswered) End(device, *entered);
        device.ReportFailure(kTransactionFailed);
        return S_OK;
    }
    EndEntered(quantity.entered, *entered);
    device.Tell(FillPlaces(device.Text(quantity.running),
                           {TextOf(quantity, entered->value), NameOfUnit(quantity.unit, entered->unit)}));
    if (!End(device, *entered)) device.ReportFailure(kTransactionFailed);
    return S_OK;
}

// With the decimals that the device shows, and with more where the user has entered more.
std::u16string Simulation::TextOf(const Quantity& quantity, const CComVariant& number) const {
    constexpr int kMostDecimals = 7;
    int decimals = static_cast<int>(GetOnlineValueInt(Dtm(), quantity.decimals));
    const auto isExact = [&] {
        return ValueOfText(NumberText(number.fltVal, decimals), {.type = VT_R4}) == number;
    };
    while (decimals < kMostDecimals && !isExact()) ++decimals;
    return NumberText(number.fltVal, decimals);
}

CommandOutcome Simulation::Simulate(const PageCommands& device, const Quantity& quantity,
                                    const EnteredValue& entered, bool on) {
    const DeviceChange values[] = {{command_79_variable_code, CComVariant(quantity.variable)},
                                   {command_79_command_code, CComVariant(BYTE{on})},
                                   {command_79_unit, CComVariant(entered.unit)},
                                   {command_79_variable_value_Id, entered.value}};
    const CommandOutcome outcome = device.Write(command_79, values);
    if (outcome && !on) device.AcknowledgeStatus();
    return outcome;
}
