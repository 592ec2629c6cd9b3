#include "Tervin Dq7 DTM/tables/Dq7Tables.h"

#include "Tervin Dq7 DTM/tables/Tables.h"
#include "family/Tables.h"

namespace dq7 {
namespace {

// The maker wrote its name otherwise then.
std::string_view Documentation() {
    static const std::string text = [] {
        std::string text(family::Documentation());
        const std::string_view maker = "KEMRA";
        return text.replace(text.find(maker), maker.size(), "Kemra");
    }();
    return text;
}

}  // namespace

const tables::DeviceTables& Tables() {
    static const tables::DeviceTables all{
        .parameters = {family::Parameters(), TransactionGroups(), Parameters()},
        .relations = {Relations()},
        .sideEffects = {family::SideEffects(), SideEffects()},
        .commands = {family::Commands(), Commands()},

        .upload = Upload(),
        .download = Download(),
        .refreshes = Refreshes(),

        .menu = Menu(),
        .firstPage = 6,
        .followUps = FollowUps(),
        .afterPoints = 47,
        .decimals = ShownDecimals(),
        .unitSignals = {{286, 10116}, {331, 10117}},
        .differences = {297, 339},
        .available = AvailableParameters(),
        .editable = EditableParameters(),

        .signals = {.points = 345,
                    .shownPoints = 10072,
                    .pointsRead = 10071,
                    .stopPoints = 10070,
                    .forgetReads = 10107,
                    .methodRuns = 10090,
                    .currentPage = 10115},

        .variants = Variants(),

        .methods = {family::Methods(), Methods()},
        .functions = family::Functions(),
        .texts = {family::Texts(), Texts()},
        .documents = Documents(),
        .responseTexts = family::ResponseTexts(),
        .documentation = Documentation(),
        .deviceState = {10118, 883, {{0x10, 4}, {0x20, 7}, {0x01, 1}, {0x08, 3}}},

        .endOfFixedCurrent = {{66, "002700000000"}, {40, "00000000"}},
        .trimmedTexts = {842, 826, 845, 829},
        // clang-format off
        .refreshedFloats = {
            284, 294, 296, 297, 303, 304, {306, 5}, {312, 3}, 204, 207, 208, 277, 278, 877, 10108, 878, 10109,
            10080, 879, 10110, 865, 864},
        // clang-format on

        .transfersReadIdentity = false,
        .downloadAsksUser = false,
        .itemAnswersFromWorker = false,
        .floatsFollowEveryWrite = true,
        .numbersMustBeComplete = false,
        .pagesInTabOrder = false,
        .repeatingPages = {14, 34, 35, 36, 37, 38, 39},
    };
    return all;
}

const DeviceDescription& Description() {
    static const DeviceDescription description(Tables());
    return description;
}

}  // namespace dq7
