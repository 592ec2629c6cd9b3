// The values that this transmitter exchanges together, as parameters of their own. Data sets name them; no
// command carries them.

#include "Tervin Dq7 DTM/tables/Tables.h"

namespace dq7 {
namespace {

using namespace tables;

// For groups that are fetched from the device. The flags are joined bit by bit, so a row carries
// both at once. Nothing here makes such a group writable: where values go both ways, a second row
// with a number of its own does the writing, as 215 reads the display parameters and 214 writes
// them.
constexpr DWORD ReadGroup = Readable | Transferred;
// For groups that are sent to the device. Unlike the rows of single values, these do not use
// Setting, so reading has to be asked for by the matching read row, if there is one; 201, for
// example, has none. Writable and Editable alone also mark the pointer reset choices in
// Parameters.cpp, and Transferred is what sets a group apart from those.
constexpr DWORD WriteGroup = Writable | Editable | Transferred;

// clang-format off
constexpr Parameter kParameters[] = {
    {201, "___X_write_DeviceVariableSetResetMountingOffset", ByteArray, WriteGroup,
     {.start = "00", .structure = ""}},
    {202, "___X_read_ph_calibration_variables", ByteArray, ReadGroup, {.start = "00", .structure = ""}},
    {212, "___X_read_ReadModulInfo", ByteArray, ReadGroup, {.start = "00", .structure = ""}},
    {214, "___X_write_DisplayParameter", ByteArray, WriteGroup, {.start = "00", .structure = ""}},
    {215, "___X_read_DisplayParameter", ByteArray, ReadGroup, {.start = "00", .structure = ""}},
    {222, "___X_write_DecimalPlacesProcessControlSystem", ByteArray, WriteGroup,
     {.start = "00", .structure = ""}},
    {223, "___X_read_DecimalPlacesProcessControlSystem", ByteArray, ReadGroup,
     {.start = "00", .structure = ""}},
    {248, "___X_read_ElapsedHourCounter", ByteArray, ReadGroup, {.start = "00", .structure = ""}},
    {250, "___X_write_Maintanencetimer", ByteArray, WriteGroup, {.start = "00", .structure = ""}},
    {251, "___X_read_Maintanencetimer", ByteArray, ReadGroup, {.start = "00", .structure = ""}},
    {257, "___X_read_ReadInfoText", ByteArray, ReadGroup, {.start = "00", .structure = ""}},
    {259, "___X_write_descriptor_ID", ByteArray, WriteGroup, {.start = "00", .structure = ""}},
    {260, "___X_read_descriptor_ID", ByteArray, ReadGroup, {.start = "00", .structure = ""}},
    {264, "___X_read_ReadSensorinfo", ByteArray, ReadGroup, {.start = "00", .structure = ""}},
    {266, "___X_write_ADC_ActiveConfig", ByteArray, WriteGroup, {.start = "00", .structure = ""}},
    {267, "___X_read_ADC_ActiveConfig", ByteArray, ReadGroup, {.start = "00", .structure = ""}},
    {269, "___X_write_AnalogChannelLimits", ByteArray, WriteGroup, {.start = "00", .structure = ""}},
    {270, "___X_read_analog_channel_endpoint_values", ByteArray, ReadGroup, {.start = "00", .structure = ""}},
    {280, "___X_read_Konstantstrom", ByteArray, ReadGroup, {.start = "00", .structure = ""}},
    {285, "___X_read_pv", ByteArray, ReadGroup, {.start = "00", .structure = ""}},
    {287, "___X_write_pv_range_values", ByteArray, WriteGroup, {.start = "00", .structure = ""}},
    {290, "___X_read_dynamic_variable_classification", ByteArray, ReadGroup,
     {.start = "00", .structure = ""}},
    {295, "___X_read_pv_sensor_info", ByteArray, ReadGroup, {.start = "00", .structure = ""}},
    {299, "___X_read_pv_output_info", ByteArray, ReadGroup, {.start = "00", .structure = ""}},
    {300, "___X_write_pv_damping_value", ByteArray, WriteGroup, {.start = "00", .structure = ""}},
    {326, "___X_read_analog_channel_information", ByteArray, ReadGroup, {.start = "00", .structure = ""}},
    {328, "___X_read_analog_output_and_percent_of_range", ByteArray, ReadGroup,
     {.start = "00", .structure = ""}},
    {330, "___X_read_dynamic_variables_and_pv_current", ByteArray, ReadGroup,
     {.start = "00", .structure = ""}},
    {346, "___X_read_ADC_ActiveConfigtest", ByteArray, ReadGroup, {.start = "00", .structure = ""}},
    {347, "___X_write_ADC_ActiveConfigtest", ByteArray, WriteGroup, {.start = "00", .structure = ""}},
    {751, "___X_read_unique_identifier", ByteArray, ReadGroup, {.start = "00", .structure = ""}},
    {758, "___X_write_polling_address", ByteArray, WriteGroup, {.start = "00", .structure = ""}},
    {759, "___X_read_loop_configuration", ByteArray, ReadGroup, {.start = "00", .structure = ""}},
    {764, "___X_read_additional_device_status", ByteArray, ReadGroup, {.start = "00", .structure = ""}},
    {823, "___X_write_number_of_response_preambles", ByteArray, WriteGroup, {.start = "00", .structure = ""}},
    {827, "___X_read_tag_descriptor_date", ByteArray, ReadGroup, {.start = "00", .structure = ""}},
    {828, "___X_write_tag_descriptor_date", ByteArray, WriteGroup, {.start = "00", .structure = ""}},
    {830, "___X_read_long_tag", ByteArray, ReadGroup, {.start = "00", .structure = ""}},
    {831, "___X_write_long_tag", ByteArray, WriteGroup, {.start = "00", .structure = ""}},
    {843, "___X_read_message", ByteArray, ReadGroup, {.start = "00", .structure = ""}},
    {844, "___X_write_message", ByteArray, WriteGroup, {.start = "00", .structure = ""}},
    {848, "___X_read_final_assembly_number", ByteArray, ReadGroup, {.start = "00", .structure = ""}},
    {849, "___X_write_final_assembly_number", ByteArray, WriteGroup, {.start = "00", .structure = ""}},
    {857, "___X_read_pv_current_and_percent_range", ByteArray, ReadGroup, {.start = "00", .structure = ""}},
    {859, "___X_write_AnalogChannelAlarmCode", ByteArray, WriteGroup, {.start = "00", .structure = ""}},
    {863, "___X_write_pv_transfer_function", ByteArray, WriteGroup, {.start = "00", .structure = ""}},
    {871, "___X_read_device_variable_assignments", ByteArray, ReadGroup, {.start = "00", .structure = ""}},
    {874, "___X_read_device_communication_statistics", ByteArray, ReadGroup,
     {.start = "00", .structure = ""}},
    {886, "___X_read_Failure_Memory", ByteArray, ReadGroup, {.start = "00", .structure = ""}},
};
// clang-format on

}  // namespace

// Gives the groups as a table separate from Parameters(), though with the same row type. Numbers
// rise from 201 to 886 and fill gaps that the other table leaves, for example 222 and 223 between
// process_decimal_point at 221 and Anzeigemodus at 224. A new group needs a number that is free in
// both tables, and the runs of points from 350 to 411 and from 414 to 475 count as taken although
// only their first numbers are written out. Do not derive the direction from the number: 266
// writes and 267 reads, but 346 reads and 347 writes.
std::span<const Parameter> TransactionGroups() {
    // This is the array of this file. Parameters.cpp has one of the same name, and the two do not
    // clash because each sits in an unnamed namespace. The span covers the whole array and takes
    // its length from it, so adding or removing a row needs no other change here. It remains valid
    // after the return because the array has static storage.
    return kParameters;
}

}  // namespace dq7
