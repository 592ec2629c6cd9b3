/*
 * Locks the measuring rate on devices whose sensor sets it, and stores a rate that has no name.
 * Each change of status passes through SetParameterStatusByIndex, where the lock is applied, so
 * UpdatePageControls just sends the current status through it again.
 */
#include "Tervin Dq7 Level/pages/MeasuringRate.h"

#include "family/pages/Rows.h"

namespace level {

// The next download must not send another one.
void MeasuringRate::OnUnnamedRate(const VARIANT& rate) {
    // Does nothing if the DTM does not offer the interface. The rate is written straight into the
    // value attribute of the parameter.
    if (const CComQIPtr<IqoFdtParameterInfo> info(Dtm()); info)
        info->PutParameterAttribute(CComVariant(ids::Sensor_messrate), CComVariant(DWORD{PA_VALUE}), rate);
}

bool MeasuringRate::IsFixed() {
    return Applies(pages::WithStaticPressure, ViewShownValues(), IsOnlineMode());
}

HRESULT MeasuringRate::SetParameterStatusByIndex(size_t index, DWORD status) {
    // A status that is not modifiable passes unchanged, and the condition is evaluated only for
    // the rate itself.
    if (Entries()[index].Id() == ids::Sensor_messrate && status & PS_MODIFIABLE && IsFixed())
        status = (status & ~PS_MODIFIABLE) | ENTRY_WRITE_LOCKED;
    return DevicePage::SetParameterStatusByIndex(index, status);
}

void MeasuringRate::UpdatePageControls() {
    const size_t index = GetParamIndex(ids::Sensor_messrate);
    SetParameterStatusByIndex(index, Entries()[index].status);
}

}  // namespace level
