// What parameters have to do with each other.

#include "Tervin Dn7/tables/Tables.h"

namespace dn7 {
namespace {

using namespace tables;

// clang-format off
constexpr Relation kRelations[] = {
    // The display module is there or not
    {211, Availability, {213, 216, 217, 218, 219, 220, 230, 231, 232}},
    {211, PageTree, {25, 26, 27}},

    // Units
    {252, UnitChange, {253, 254}},
    {286, UnitChange, {204, 207, 208, 277, 278, 284, 294, 296, 297, 303, 304, 306, 307, 308, 309, 310, 864,
                       865, 877, 878, 10266, 10267, 10081}},
    {331, UnitChange, {337, 338, 339, 209, 210, 329, 10463, 10462}},
    {10128, UnitChange, {10139, 10140, 10141, 10186, 10187, 10272, 10273}},
    {10129, UnitChange, {10143, 10144, 10145, 10189, 10190, 10264}},
    {10130, UnitChange, {10147, 10148, 10149, 10192, 10193, 10265}},
    {10177, UnitChange, {10204}},

    // Points in use
    {10073, Availability, {348, 412}, 32},
    {10305, Availability, {10306, 10370}, 32},

    // The characteristic cannot be changed while it is in force
    {862, Editability, {345}},
    {862, Editability, {348, 412}, 32},
    {10434, Editability, {345}},
    {10434, Editability, {348, 412}, 32},

    // Quantity at the output
    {10208, Availability, {10160, 10159, 10163, 10162, 10166, 10165, 278, 277}},

    // Sensor
    {263, PageTree, {39, 40}},
    {10226, PageTree, {20}},
};

constexpr Rule kAvailable[] = {
    {{218}, {NotDv7.variants, {{211, {0}, false}}}},  // a Dv7 has no pressure to display
    {{213, {216, 5}, {230, 3}}, WithDisplay},
    {{{348, 32}}, {}, 10073},
    {{{412, 32}}, {}, 10073},
    {{277, 278}, {AnyVariant, {{10208, {0}}}}, {}, true},
    {{10159, 10160}, {AnyVariant, {{10208, {2}}}}},
    {{10162, 10163}, {AnyVariant, {{10208, {3}}}}},
    {{10165, 10166}, {AnyVariant, {{10208, {4}}}}},
};

constexpr Rule kEditable[] = {
    {{345, {348, 32}, {412, 32}}, {AnyVariant, {{862, {0, 240}}}}},
};
// clang-format on

}  // namespace

std::span<const Relation> Relations() {
    return kRelations;
}

std::span<const Rule> AvailableParameters() {
    return kAvailable;
}

std::span<const Rule> EditableParameters() {
    return kEditable;
}

}  // namespace dn7
