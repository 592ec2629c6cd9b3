// What the user reads of this DTM only, where no translation is given.

#include "Tervin Dq7 Level/tables/Tables.h"

namespace level {
namespace {

// clang-format off
constexpr ResourceString kTexts[] = {
    {105, "The connected device is not a KEMRA Tervin Dq7 Level.\nThe connection will be destroyed."},
    {133, "The connected device is not a KEMRA Tervin Dq7 Pressure.\nThe connection will be destroyed."},

    // Device methods
    {829, "The device..."},
    {830, "Selftest failed"},
    {831, "Self test has been performed. "},
    {832, "Self test is running. Please wait a while."},
    {1026, "IDS_height_pointer_reset_failed"},
    {1027, "IDS_volume_pointer_reset_failed"},
    {1028, "IDS_weight_pointer_reset_failed"},
    {1029, "IDS_atcTemperature_pointer_reset_failed"},

    // The device's check of its table
    {6866, "The following error occured : \n\n %s at tablepoint %d "},
    {6867, "Volume values not in order"},
    {6868, "Table has less than 2 points"},
    {6869, "Volume values shifted (see manual)"},
    {6876, "Unknown error"},
    {6877, "The following error occurred:\n\n%s"},

    // Choices
    {6874, "set"},  // the mode of the position correction while it is being set
    {6870, "of"},
    {6871, "on"},
    {6872, "Pressure Transmitter Tervim Dq7"},
    {6875, "Level transmitter"},

    // Headings of the documentation
    {908, "Characteristic curve"},
    {994, "Min- / Max-values height"},
    {995, "Min- / Max-values volume"},
    {996, "Min- / Max-values weight"},
    {997, "Min- / Max-values static pressure"},
    {998, "Min- / Max-values ATC temperature"},
};
// clang-format on

}  // namespace

std::span<const ResourceString> Texts() {
    return kTexts;
}

}  // namespace level
