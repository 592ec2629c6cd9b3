// What else changes when a parameter is exchanged with the device.

#include "family/ParameterIds.h"
#include "family/Tables.h"
#include "toolkit/include/CommonParameters.h"
#include "toolkit/include/EDD/EDD_Functions.h"

namespace family {
namespace {

using namespace tables;

// Whose range command 65 is to write
constexpr When OfPressure{AnyVariant, {{ids::command_65_request_data, {0}}}};
constexpr When OfHeight{AnyVariant, {{ids::command_65_request_data, {2}}}};
constexpr When OfVolume{AnyVariant, {{ids::command_65_request_data, {3}}}};
constexpr When OfWeight{AnyVariant, {{ids::command_65_request_data, {4}}}};

// The device answers under its new address from now on, whoever has given it that, and so must the next
// connection ask.
HRESULT FollowAddress(IqoFdtParameterHandler4* dtm) {
    const CComVariant address = GetOnlineValue(dtm, ids::polling_address);
    return address.vt == VT_EMPTY ? S_FALSE
                                  : dtm->SetParameterValue(CComVariant(common::ShortAddress), address);
}

// clang-format off
constexpr SideEffect kSideEffects[] = {
    // The device fills texts up with blanks
    {ids::command_12, ACTION_AFTER_READ, Effect::TrimText, 842},
    {ids::command_13, ACTION_AFTER_READ, Effect::TrimText, 826},
    {ids::command_13, ACTION_AFTER_READ, Effect::TrimText, 845},
    {ids::command_20, ACTION_AFTER_READ, Effect::TrimText, 829},
    {ids::command_161, ACTION_AFTER_READ, Effect::TrimText, 258},
    {ids::command_17, ACTION_AFTER_WRITE, Effect::TrimText, 842},
    {ids::command_18, ACTION_AFTER_WRITE, Effect::TrimText, 826},
    {ids::command_18, ACTION_AFTER_WRITE, Effect::TrimText, 845},
    {ids::command_22, ACTION_AFTER_WRITE, Effect::TrimText, 829},
    {ids::command_160, ACTION_AFTER_WRITE, Effect::TrimText, 258},

    {ids::command_6, ACTION_AFTER_WRITE, Effect::Run, 0, 0, {}, &FollowAddress},
    {ids::command_7, ACTION_AFTER_READ, Effect::Run, 0, 0, {}, &FollowAddress},

    {ids::command_158, ACTION_AFTER_READ, Effect::StoreDisplayValue, ids::deviceMode},
    {ids::command_158, ACTION_AFTER_READ, Effect::StoreDisplayValue, ids::atcCompensation},

    // What the device tells under several names has one value in the data set, too.
    {864, ACTION_AFTER_SET, Effect::CopyStored, 878, 864},
    {865, ACTION_AFTER_SET, Effect::CopyStored, 877, 865},

    // The unit that goes with a range, and the other bytes that a request carries
    {ids::command_65, ACTION_BEFORE_WRITE, Effect::Copy, ids::command_65_unit, 286, OfPressure},
    {ids::command_65, ACTION_BEFORE_WRITE, Effect::Copy, ids::command_65_unit, ids::heightUnits, OfHeight},
    {ids::command_65, ACTION_BEFORE_WRITE, Effect::Copy, ids::command_65_unit, ids::volumeUnits, OfVolume},
    {ids::command_65, ACTION_BEFORE_WRITE, Effect::Copy, ids::command_65_unit, ids::weightUnits, OfWeight},
    {ids::command_139, ACTION_BEFORE_WRITE, Effect::Copy, ids::command_139_unit, ids::densityUnits},
    {ids::command_141, ACTION_BEFORE_WRITE, Effect::Clear, ids::command_141_analog_channel},
};
// clang-format on

}  // namespace

std::span<const SideEffect> SideEffects() {
    return kSideEffects;
}

}  // namespace family
