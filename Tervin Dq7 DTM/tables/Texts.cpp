// What the user reads of this DTM only, where no translation is given.

#include "Tervin Dq7 DTM/tables/Tables.h"

namespace dq7 {
namespace {

// clang-format off
constexpr ResourceString kTexts[] = {
    {105, "The connected device is not a Kemra Tervin Dq7.\nThe connection will be destroyed."},

    // Device methods
    {829, "The device..."},
    {830, "Selftest failed"},
    {831, "Self test has been performed. "},
    {832, "Self test is running. Please wait a while."},

    // Headings of the documentation
    {907, "Current output"},
    {908, "Characteristic curve"},
    {910, "Alarm current"},
    {914, "Min- / Max-values Pressure"},
    {915, "Min- / Max-values Temperature"},
};
// clang-format on

}  // namespace

std::span<const ResourceString> Texts() {
    return kTexts;
}

}  // namespace dq7
