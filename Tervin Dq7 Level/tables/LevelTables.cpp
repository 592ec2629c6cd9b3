#include "Tervin Dq7 Level/tables/LevelTables.h"

#include "Tervin Dq7 Level/tables/Tables.h"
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
        .unitSignals =
            {{286, 10116}, {331, 10117}, {10126, 10260}, {10127, 10261}, {10128, 10262}, {10130, 10263}},
        .differences = {297, 339, 10145},
        .available = AvailableParameters(),
        .editable = EditableParameters(),

        .signals = {.points = 345,
                    .shownPoints = 10073,
                    .pointsRead = 10072,
                    .stopPoints = 10071,
                    .forgetReads = 10107,
                    .methodRuns = 10091,
                    .currentPage = 10115},
        .dependents = {{158, 10226, 10295}, {174, 263, 10296}},

        .variantParameter = 10302,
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
        .deviceState = {10118, 883, {{0x10, 4}, {0x20, 7}, {0x01, 1}, {0x08, 3}}},

        .endOfFixedCurrent = {{66, "002700000000"}, {40, "00000000"}},
        .trimmedTexts = {842, 826, 845, 829},
        // clang-format off
        .refreshedFloats = {
            // Pressure
            284, 294, 296, 297, 303, 304, {306, 5}, 312, 313, 314, 204, 207, 208, 277, 278, 877, 10108, 878,
            10109, 10081, 879, 10110, 865, 864, 10266, 10267,
            // Temperature
            329, 10264, 210, 209, 899, 898, 10189, 10190,
            // Height, with the first half of the table
            10132, 10131, 10268, 10269, 10239, 10236, 10159, 10160, 10180, 10181, {348, 64},
            // Volume, with the second half
            10136, 10135, 10270, 10271, 10240, 10162, 10163, 10183, 10184, {412, 64},
            // Weight, density, static pressure
            10140, 10139, 10272, 10273, 10241, 10165, 10166, 10186, 10187, 10204, 10265, 10192, 10193},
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
