/*
 * Shows two status bytes of the device as one. When either byte of a pair arrives, both are
 * fetched as stored values, the relevant bits of each are joined, and the base class displays the
 * result under the id of the first. Parameters outside the pairs go to the base class unchanged.
 */
#include "Tervin Dn7/pages/MergedStatus.h"

#include "family/ParameterIds.h"
#include "toolkit/include/qoFDT_VariantConversion.h"

namespace dn7 {
namespace {

// The page has a display for shown; other only lends its bits.
struct Merged {
    DWORD shown, other;
};
// An id may stand in one row only, because the search ends at the first match.
constexpr Merged kMerged[] = {
    {ids::device_specific_status_0, ids::device_specific_status_3},
    {ids::device_specific_status2_5, ids::device_specific_status2_8},
};
// The masks don't overlap, so neither byte can disturb the other. 0x0E covers the values 2, 4 and
// 8 and 0x60 the values 32 and 64, the same set as in InitialisationStatus.
constexpr LONG kOwnBits = 0x0E, kBitsOfOther = 0x60;

}  // namespace

// Whichever of the two arrives, the display shows both.
HRESULT MergedStatus::DisplayParameterByID(DWORD id, const VARIANT& value) {
    for (const Merged& row : kMerged) {
        if (id != row.shown && id != row.other) continue;
        // The value that came with the call isn't used for a pair; both bytes are fetched anew, so
        // the order of their arrival doesn't matter.
        const CComVariant shown = ValidValue(row.shown), other = ValidValue(row.other);
        // Without the main byte nothing is displayed, and that is no error. The display follows
        // when that byte arrives.
        if (shown.vt == VT_EMPTY) return S_OK;
        // A missing second byte counts as 0. With 0x06 in shown and 0x41 in other the result is
        // 0x06 | 0x40 = 0x46.
        const LONG bits = (WholeNumberOf(shown) & kOwnBits) |
                          (other.vt == VT_EMPTY ? 0 : WholeNumberOf(other) & kBitsOfOther);
        // The call names DevicePage explicitly, as a virtual call with row.shown would come back
        // here without end. The cast makes the variant a single byte; the masks allow at most
        // 0x6E, so nothing is cut off.
        return DevicePage::DisplayParameterByID(row.shown, CComVariant(static_cast<BYTE>(bits)));
    }
    return DevicePage::DisplayParameterByID(id, value);
}

}  // namespace dn7
