/*
 * Shows the mounting correction as the base page does, then puts a text in place of the mode while
 * the value is 2.
 */
#include "Tervin Dq7 Level/pages/MountingPosition.h"

#include "family/ParameterIds.h"
#include "toolkit/include/ToolkitMessages.h"
#include "toolkit/include/qoFDT_VariantConversion.h"

namespace level {

HRESULT MountingPosition::DisplayParameterByIndex(size_t index, const VARIANT& value) {
    constexpr LONG kCorrects = 2;
    constexpr UINT kCorrectsText = 6874;
    // The base goes first; otherwise it would overwrite the text set below.
    const HRESULT result = DevicePage::DisplayParameterByIndex(index, value);
    const Entry& entry = Entries()[index];
    // An empty value is ruled out before it is converted to a number.
    if (entry.Id() == ids::Lagekorrektur_Modus && value.vt != VT_EMPTY && WholeNumberOf(value) == kCorrects)
        SetText(entry.row->control, LoadUserMessage(Dtm(), kCorrectsText).View());
    return result;
}

}  // namespace level
