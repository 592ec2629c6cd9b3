/*
 * Joins the tables of the family with the Dq7's own into one DeviceTables and builds the
 * DeviceDescription from it. Where a table comes from both, the family's part stands first and the
 * Dq7's last; the menu, the transfers, the follow-ups and the parameter rules are the Dq7's alone.
 * Description() calls Tables() for its input, so asking for the description is enough and the
 * caller has no order to keep.
 */
#include "Tervin Dq7 Level/tables/LevelTables.h"

#include "Tervin Dq7 Level/tables/Tables.h"
#include "family/CurrentTables.h"

namespace level {

const tables::DeviceTables& Tables() {
    // Built once, at the first call, and kept until the program ends, so references to it stay
    // good. Designated initializers must follow the order in which the struct declares its
    // members.
    static const tables::DeviceTables all{
        .parameters = {family::Parameters(), Parameters()},
        .relations = {family::CurrentRelations(), Relations()},
        .sideEffects = {family::SideEffects(), family::CurrentSideEffects(), SideEffects()},
        .commands = {family::Commands(), family::CurrentCommands(), Commands()},

        .upload = Upload(),
        .download = Download(),
        .refreshes = Refreshes(),

        .menu = Menu(),
        .firstPage = 6,
        .followUps = FollowUps(),
        .afterPoints = 47,
        .decimals = ShownDecimals(),
        .unitSignals = family::kCurrentUnitSignals,
        .differences = {297, 339, ids::atcTemperatureMinimumSpan},
        .available = AvailableParameters(),
        .named = NamedParameters(),
        .editable = EditableParameters(),

        .signals = family::kSignals,
        .dependents = family::kCurrentDependents,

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
        .deviceState = family::kDeviceState,

        .endOfFixedCurrent = {{66, "002700000000"}, {40, "00000000"}},
        .trimmedTexts = family::kTrimmedTexts,
        .refreshedFloats = family::kCurrentFloats<64>,

        .transfersReadIdentity = true,
        .itemAnswersFromWorker = true,
        .pagesInTabOrder = true,
        .repeatingPages = {19, 20, 21, 22, 23, 24, 25, 43, 44, 45, 46},
    };
    return all;
}

const DeviceDescription& Description() {
    static const DeviceDescription description(Tables());
    return description;
}

}  // namespace level
