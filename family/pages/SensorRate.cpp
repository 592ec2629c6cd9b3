#include "family/pages/SensorRate.h"

#include "family/ParameterIds.h"
#include "toolkit/include/ControlValues.h"
#include "toolkit/include/qoFDT_VariantConversion.h"

HRESULT SensorRate::DisplayParameterByIndex(size_t index, const VARIANT& value) {
    const Entry& entry = Entries()[index];
    if (entry.Id() != ids::Sensor_messrate) return DevicePage::DisplayParameterByIndex(index, value);
    const HWND list = Control(entry.row->control);
    controls::Fill(list, entry.form.choices, false);
    const HRESULT result = DevicePage::DisplayParameterByIndex(index, value);
    if (value.vt == VT_EMPTY || !list || SendMessageA(list, CB_GETCURSEL, 0, 0) >= 0) return result;

    const LONG code = WholeNumberOf(value);
    SendMessageA(list, CB_RESETCONTENT, 0, 0);
    SendMessageA(list, CB_ADDSTRING, 0, reinterpret_cast<LPARAM>(std::to_string(code).c_str()));
    SendMessageA(list, CB_SETITEMDATA, 0, code);
    SendMessageA(list, CB_SETCURSEL, 0, 0);
    OnUnnamedRate(value);
    return result;
}
