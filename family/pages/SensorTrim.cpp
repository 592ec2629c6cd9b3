#include "family/pages/SensorTrim.h"

#include "family/ParameterIds.h"
#include "family/pages/Pages.h"
#include "toolkit/include/qoFDT_Variant.h"

using namespace ids;

const SensorTrim::Point& SensorTrim::ThisPoint() const {
    static constexpr Point points[] = {
        {pages::Device_untererAbgleich, 1, drucksollwert_begin, drucksollwert_begin_loc, pressureUnits, 820,
         821},
        {pages::Device_obererAbgleich, 2, drucksollwert_end, drucksollwert_end_loc, pressureUnits, 822, 823},
        {pages::Device_untererAbgleich_temp, 1, drucksollwert_begin, drucksollwert_begin_loc,
         temperatureUnits, 820, 821},
        {pages::Device_obererAbgleich_temp, 2, drucksollwert_end, drucksollwert_end_loc, temperatureUnits,
         822, 823},
    };
    for (const Point& point : points)
        if (&point.page == &Model().page) return point;
    return points[0];
}

// The device's own value is proposed once; what the user enters then stays.
HRESULT SensorTrim::DisplayParameterByID(DWORD id, const VARIANT& value) {
    const HRESULT result = DevicePage::DisplayParameterByID(id, value);
    const Point& point = ThisPoint();
    if (FAILED(result) || id != point.range) return result;
    if (value.vt == VT_R4 && !VariantValuesEqual(m_proposed, value)) {
        m_proposed = value;
        SetParameterValue(point.setpoint, value);
    }
    DisplayUnitByID(id);
    return S_OK;
}

HRESULT SensorTrim::RunButtonCommand(int) {
    const Point& point = ThisPoint();
    const PageCommands device(Dtm());
    CComVariant setpoint;
    HRESULT result = SelectInvalidParam();
    if (SUCCEEDED(result)) result = ReadParameterDisplayByID(point.setpoint, &setpoint);
    if (result != S_OK) return result;

    device.Set(pressureTrimSupport, CComVariant(LONG{point.number}));
    device.Set(trim_point_value, setpoint);
    if (Trim(device, point, setpoint))
        device.Tell(point.done);
    else
        device.ReportFailure(point.notDone);
    ReadTrimPoints(device, point);
    return S_OK;
}

CommandOutcome SensorTrim::Trim(const PageCommands& device, const Point& point, const CComVariant&) {
    device.Set(pressureUnits_trimm, device.Shown(point.unit));  // the one that the user sees beside the value
    return device.Write(command_82_Id);
}

void SensorTrim::ReadTrimPoints(const PageCommands& device, const Point& point) {
    device.Read(command_146, point.number == 1 ? "0003" : "0004");
    device.Read(command_80, "00");
}
