#include "Tervin Dq7 Level/pages/MeasuringRate.h"

#include "family/pages/Rows.h"
#include "toolkit/include/qoFDT_VariantConversion.h"
#include "toolkit/pages/Controls.h"

namespace level {

HRESULT MeasuringRate::DisplayParameterByIndex(size_t index, const VARIANT& value) {
    const Entry& entry = Entries()[index];
    const HWND list = Control(entry.row->control);
    if (entry.Id() != ids::Sensor_messrate) return DevicePage::DisplayParameterByIndex(index, value);
    controls::Fill(list, entry.form.choices, false);
    const HRESULT result = DevicePage::DisplayParameterByIndex(index, value);
    if (value.vt == VT_EMPTY || !list || SendMessageA(list, CB_GETCURSEL, 0, 0) >= 0) return result;

    SendMessageA(list, CB_RESETCONTENT, 0, 0);
    SendMessageA(list, CB_ADDSTRING, 0, reinterpret_cast<LPARAM>("50 Hz"));
    SendMessageA(list, CB_SETITEMDATA, 0, WholeNumberOf(value));
    SendMessageA(list, CB_SETCURSEL, 0, 0);
    // The next download must not send another one.
    if (const CComQIPtr<IqoFdtParameterInfo> info(Dtm()); info)
        info->PutParameterAttribute(CComVariant(entry.Id()), CComVariant(DWORD{PA_VALUE}), value);
    return result;
}

bool MeasuringRate::IsFixed() {
    return Applies(pages::WithStaticPressure, ViewShownValues(), IsOnlineMode());
}

HRESULT MeasuringRate::SetParameterStatusByIndex(size_t index, DWORD status) {
    if (Entries()[index].Id() == ids::Sensor_messrate && status & PS_MODIFIABLE && IsFixed())
        status = (status & ~PS_MODIFIABLE) | ENTRY_WRITE_LOCKED;
    return DevicePage::SetParameterStatusByIndex(index, status);
}

void MeasuringRate::UpdatePageControls() {
    const size_t index = GetParamIndex(ids::Sensor_messrate);
    SetParameterStatusByIndex(index, Entries()[index].status);
}

}  // namespace level
