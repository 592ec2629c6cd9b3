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

// The device's own value is proposed until the user has trimmed at another one.
HRESULT SensorTrim::DisplayParameterByID(DWORD id, const VARIANT& value) {
    const HRESULT result = DevicePage::DisplayParameterByID(id, value);
    const Point& point = ThisPoint();
    if (FAILED(result) || id != point.range || m_wasTrimmed) return result;
    if (value.vt == VT_R4 && !VariantValuesEqual(m_proposed, value)) {
        m_proposed = value;
        SetParameterValue(point.setpoint, value);
    }
    return S_OK;
}

HRESULT SensorTrim::RunButtonCommand(int) {
    const Point& point = ThisPoint();
    const PageCommands device(Dtm());
    const std::optional<EnteredValue> setpoint = ReadEntered(point.setpoint);
    if (!setpoint) return S_OK;

    if (Trim(device, point, *setpoint)) {
        m_wasTrimmed = true;
        EndEntered(point.setpoint, *setpoint);
        device.Tell(point.done);
    } else {
        device.ReportFailure(point.notDone, AcknowledgesFailure(point));
    }
    ReadTrimPoints(device, point);
    return S_OK;
}

CommandOutcome SensorTrim::Trim(const PageCommands& device, const Point& point,
                                const EnteredValue& setpoint) {
    const DeviceChange values[] = {{pressureTrimSupport, CComVariant(point.number)},
                                   {pressureUnits_trimm, CComVariant(setpoint.unit)},
                                   {trim_point_value, setpoint.value}};
    return device.Write(command_82_Id, values);
}

void SensorTrim::ReadTrimPoints(const PageCommands& device, const Point& point) {
    device.Read(command_146, point.number == 1 ? "0003" : "0004");
    device.Read(command_80, "00");
}
