#include "family/pages/Simulation.h"

#include "family/ParameterIds.h"
#include "family/pages/Pages.h"
#include "toolkit/include/EDD/EDD_Functions.h"
#include "toolkit/include/ValueText.h"
#include "toolkit/include/qoFDT_Variant.h"

using namespace ids;

const Simulation::Quantity& Simulation::ThisQuantity() const {
    static constexpr Quantity quantities[] = {
        {pages::drucksimulation, 0, pressureValue, xyz_druck_loc, pressureUnits, process_decimal_point, 842},
        {pages::temperatursimulation, 0, pressureValue, xyz_druck_loc, temperatureUnits,
         process_decimal_point, 1063},
        {pages::simulation_height, 2, heightValue, xyz_height_loc, heightUnits, height_decimal_point, 862},
        {pages::simulation_volume, 3, volumeValue, xyz_volume_loc, volumeUnits, volume_decimal_point, 863},
        {pages::simulation_weight, 4, weightValue, xyz_weight_loc, weightUnits, weight_decimal_point, 864},
    };
    for (const Quantity& quantity : quantities)
        if (&quantity.page == &Model().page) return quantity;
    return quantities[0];
}

// The value that was simulated last is proposed for the next time.
HRESULT Simulation::DisplayParameterByID(DWORD id, const VARIANT& value) {
    const HRESULT result = DevicePage::DisplayParameterByID(id, value);
    if (FAILED(result) || id != command_79_variable_value_Id) return result;
    if (value.vt == VT_R4 && !VariantValuesEqual(m_lastSimulated, value)) {
        m_lastSimulated = value;
        SetParameterValue(ThisQuantity().entered, value);
    }
    return S_OK;
}

HRESULT Simulation::DisplayUnitByID(DWORD id) {
    const size_t entered = GetParamIndex(ThisQuantity().entered);
    if (id == ThisQuantity().value && entered != kNone)
        if (const CComBSTR unit = GetUnitTextByID(id))
            SetText(Entries()[entered].row->details.unit, unit.View());
    return DevicePage::DisplayUnitByID(id);
}

HRESULT Simulation::SetDTMState(LONG state) {
    const CComPtr<IPropertyPage> alive(this);
    const HRESULT result = DevicePage::SetDTMState(state);
    if (state == dsONLINE && m_stillSimulated.vt != VT_EMPTY) End(PageCommands(Dtm()), m_stillSimulated);
    return result;
}

bool Simulation::End(const PageCommands& device, const CComVariant& value) {
    const CComVariant simulated = value;
    m_stillSimulated = {};
    const CommandOutcome ended = Simulate(device, ThisQuantity(), simulated, false);
    if (!ended) m_stillSimulated = simulated;
    return bool{ended};
}

HRESULT Simulation::RunButtonCommand(int) {
    const Quantity& quantity = ThisQuantity();
    const PageCommands device(Dtm());
    CComVariant value;
    HRESULT result = SelectInvalidParam();
    if (SUCCEEDED(result)) result = ReadParameterDisplayByID(quantity.entered, &value);
    if (result != S_OK) return result;
    const CComBSTR unit = GetUnitTextByID(quantity.value);

    const CommandOutcome begun = Simulate(device, quantity, value, true);
    if (!begun) {
        // An answer may be lost although the device simulates.
        if (begun.kind == CommandOutcome::Unanswered) End(device, value);
        device.ReportFailure(kTransactionFailed);
        return S_OK;
    }
    const int decimals = static_cast<int>(GetOnlineValueInt(device.Dtm(), quantity.decimals));
    device.Tell(FillPlaces(device.Text(quantity.running), {NumberText(value.fltVal, decimals), unit.View()}));
    if (!End(device, value)) device.ReportFailure(kTransactionFailed);
    return S_OK;
}

CommandOutcome Simulation::Simulate(const PageCommands& device, const Quantity& quantity,
                                    const CComVariant& value, bool on) {
    device.SetShown(command_79_variable_value_Id, value);
    device.SetShown(command_79_variable_code, CComVariant(BYTE{quantity.variable}));
    device.SetShown(command_79_unit, device.Shown(quantity.unit));
    device.SetShown(command_79_command_code, CComVariant(BYTE{on}));
    const CommandOutcome outcome = device.Write(command_79);
    if (outcome && !on) device.AcknowledgeStatus();
    return outcome;
}
