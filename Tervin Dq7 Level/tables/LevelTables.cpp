#include "Tervin Dq7 Level/tables/LevelTables.h"

#include "Tervin Dq7 Level/tables/Tables.h"
#include "family/ParameterIds.h"
#include "family/Tables.h"

namespace level {

const tables::DeviceTables& Tables() {
    static const tables::DeviceTables all{
        .parameters = {family::Parameters(), Parameters()},
        .relations = {Relations()},
        .sideEffects = {family::SideEffects(), SideEffects()},
        .commands = {family::Commands(), family::CurrentCommands(), Commands()},

        .upload = Upload(),
        .download = Download(),
        .refreshes = Refreshes(),

        .menu = Menu(),
        .firstPage = 6,
        .followUps = FollowUps(),
        .afterPoints = 47,
        .decimals = ShownDecimals(),
        .unitSignals = {{286, ids::press_unit_changed},
                        {331, ids::temp_unit_changed},
                        {ids::heightUnits, ids::height_unit_changed},
                        {ids::volumeUnits, ids::volume_unit_changed},
                        {ids::weightUnits, ids::weight_unit_changed},
                        {ids::staticPressureUnits, ids::staticPressure_unit_changed}},
        .differences = {297, 339, ids::atcTemperatureMinimumSpan},
        .available = AvailableParameters(),
        .editable = EditableParameters(),

        .signals = {.points = 345,
                    .shownPoints = ids::varNoUserPoints_Shadow,
                    .pointsRead = ids::Array_Read_Count_Id,
                    .stopPoints = ids::Array_Abort_Read_Id,
                    .forgetReads = ids::clear_read_command_list,
                    .methodRuns = ids::Modal_Flag_Id,
                    .currentPage = ids::current_page},
        .dependents = {{158, ids::atcCompensation, ids::knownAtcCompensation},
                       {174, 263, ids::knownSensorType}},

        .variantParameter = ids::deviceType,
        .variants = Variants(),
        .namedChoices = {{862, {{0, 6870}, {4, 6871}}, NotPressure},
                         {991, {{0, 6872}}, Pressure},
                         {991, {{0, 6875}}, NotPressure}},

        .methods = {family::Methods(), Methods()},
        .functions = family::Functions(),
        .texts = {family::Texts(), Texts()},
        .documents = Documents(),
        .responseTexts = family::ResponseTexts(),
        .documentation = family::Documentation(),
        .deviceState = {ids::DataAccess_DeviceState, 883, {{0x10, 4}, {0x20, 7}, {0x01, 1}, {0x08, 3}}},

        .endOfFixedCurrent = {{66, "002700000000"}, {40, "00000000"}},
        .trimmedTexts = {842, 826, 845, 829},
        // clang-format off
        .refreshedFloats = {
            // Pressure
            284, 294, 296, 297, 303, 304, {306, 5}, 312, 313, 314, 204, 207, 208, 277, 278, 877,
            ids::drucksollwert_begin_loc, 878,
            ids::drucksollwert_end_loc, ids::trim_point_value, 879, ids::xyz_druck_loc, 865, 864,
            ids::upperRange_value_press, ids::lowerRange_value_press,
            // Temperature
            329, ids::atcTemperatureValue, 210, 209, 899, 898, ids::atcTemperature_min,
            ids::atcTemperature_max,
            // Height, with the first half of the table
            ids::heightLSL, ids::heightUSL, ids::upperRange_value_hoehe, ids::lowerRange_value_hoehe,
            ids::heightValue, ids::heightOffset_Id, ids::upperRange_height, ids::lowerRange_height,
            ids::height_min, ids::height_max, {348, 64},
            // Volume, with the second half
            ids::volumeLSL, ids::volumeUSL, ids::upperRange_value_volumen, ids::lowerRange_value_volumen,
            ids::volumeValue, ids::upperRange_volume, ids::lowerRange_volume, ids::volume_min,
            ids::volume_max, {412, 64},
            // Weight, density, static pressure
            ids::weightLSL, ids::weightUSL, ids::upperRange_value_gewicht, ids::lowerRange_value_gewicht,
            ids::weightValue, ids::upperRange_weight, ids::lowerRange_weight, ids::weight_min,
            ids::weight_max, ids::densityValue, ids::staticPressureValue, ids::staticPressure_min,
            ids::staticPressure_max},
        // clang-format on

        .transfersReadIdentity = true,
        .itemAnswersFromWorker = true,
        .numbersMustBeComplete = true,
        .pagesInTabOrder = true,
        .repeatingPages = {43, 44, 45, 46},
    };
    return all;
}

const DeviceDescription& Description() {
    static const DeviceDescription description(Tables());
    return description;
}

}  // namespace level
