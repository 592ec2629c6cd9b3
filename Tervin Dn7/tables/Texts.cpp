// What the user reads of this DTM only, where no translation is given.

#include "Tervin Dn7/tables/Tables.h"

namespace dn7 {
namespace {

// clang-format off
constexpr ResourceString kTexts[] = {
    {105, "The connected device is not a KEMRA TERVIN Dn7 (Device revision 1).\n"
          "The connection will be aborted."},
    {133, "The connected device is not a KEMRA TERVIN Dv7 (Device revision 1).\n"
          "The connection will be aborted."},
    {1063, "Temperature is set to  %s %s.\n\nOK finishes the temperature simulation."},
    {6872, "Temperature Transmitter TERVIN Dv7"},
};
// clang-format on

}  // namespace

std::span<const ResourceString> Texts() {
    return kTexts;
}

}  // namespace dn7
