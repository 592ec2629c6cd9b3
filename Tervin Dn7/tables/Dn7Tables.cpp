#include "Tervin Dn7/tables/Dn7Tables.h"

#include "Tervin Dn7/tables/Tables.h"
#include "family/Tables.h"

namespace dn7 {

const tables::DeviceTables& Tables() {
    static const tables::DeviceTables all{
        .parameters = {family::Parameters(), Parameters()},
        .relations = {Relations()},
        .sideEffects = {family::SideEffects()},
        .commands = {family::Commands(), family::CurrentCommands(), Commands()},

        .upload = Upload(),
        .download = Download(),
        .refreshes = Refreshes(),

        .menu = Menu(),
        .firstPage = 6,
        .followUps = FollowUps(),
        .afterPoints = 167,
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
        .dependents = {{158, 10226, 10296}, {174, 263, 10297}},

        .variantParameter = 10303,
        .variants = Variants(),
        .namedChoices = {{991, {{0, 6872}}, Dv7}},

        .methods = {family::Methods(), Methods()},
        .functions = family::Functions(),
        .texts = {family::Texts(), Texts()},
        .documents = Documents(),
        .responseTexts = family::ResponseTexts(),
        .documentation = family::Documentation(),
        .deviceState = {10118, 883, {{0x10, 4}, {0x20, 7}, {0x01, 1}, {0x08, 3}}},

        // At "no number"
        .endOfFixedCurrent = {{66, "00277FA00000"}},
        .trimmedTexts = {842, 826, 845, 829},
        // clang-format off
        .refreshedFloats = {
            // Pressure
            284, 294, 296, 297, 303, 304, 10463, 10462, {306, 5}, 312, 313, 314, 204, 207, 208, 277, 278, 877,
            10108, 878, 10109, 10081, 879, 10110, 865, 864, 10266, 10267,
            // Temperature
            329, 10264, 210, 209, 899, 898, 10189, 10190,
            // Height, with the first half of the characteristic
            10132, 10131, 10268, 10269, 10239, 10236, 10159, 10160, 10180, 10181, {348, 32},
            // Volume, with the second half
            10136, 10135, 10270, 10271, 10240, 10162, 10163, 10183, 10184, {412, 32},
            // Weight, density, static pressure
            10140, 10139, 10272, 10273, 10241, 10165, 10166, 10186, 10187, 10204, 10265, 10192, 10193},
        // clang-format on

        .transfersReadIdentity = true,
        .downloadAsksUser = true,
        .itemAnswersFromWorker = true,
        .floatsFollowEveryWrite = false,
        .numbersMustBeComplete = true,
        .pagesInTabOrder = true,
        .repeatingPages = {45, 46, 47, 48, 49, 50},
    };
    return all;
}

const DeviceDescription& Description() {
    static const DeviceDescription description(Tables());
    return description;
}

}  // namespace dn7
