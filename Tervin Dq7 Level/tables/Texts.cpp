// What the user reads of this DTM only, where no translation is given.

#include "Tervin Dq7 Level/tables/Tables.h"

namespace level {
namespace {

// clang-format off
constexpr ResourceString kTexts[] = {
    {105, "The connected device is not a KEMRA Tervin Dq7 Level.\nThe connection will be destroyed."},
    {133, "The connected device is not a KEMRA Tervin Dq7 Pressure.\nThe connection will be destroyed."},

    // The device's check of its table
    {6866, "The following error occured : \n\n %s at tablepoint %d "},
    {6867, "Volume values not in order"},
    {6868, "Table has less than 2 points"},
    {6869, "Volume values shifted (see manual)"},

    // Choices
    {6870, "of"},
    {6871, "on"},
    {6872, "Pressure Transmitter Tervim Dq7"},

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
