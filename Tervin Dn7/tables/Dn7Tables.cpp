/*
 * Gathers the constant tables of the family and of this device into one DeviceTables object and
 * prepares a DeviceDescription from it. In the lists with several sources, the shared tables come
 * first and those of this namespace last. Tables() fills the object at its first call, and
 * Description() takes it as its input, so a caller can start with either one. Both objects are
 * constant function-local statics: one of each exists per process, and concurrent first calls wait
 * until it is built.
 */
#include "Tervin Dn7/tables/Dn7Tables.h"

#include "Tervin Dn7/tables/Tables.h"
#include "family/CurrentTables.h"

namespace dn7 {

// An unqualified call such as Parameters() or Methods() means the function of namespace dn7, while
// the shared table of the same name needs the prefix family::. Designated initializers must follow
// the order in which DeviceTables declares its members, so a new line has to go at the place of
// its member.
const tables::DeviceTables& Tables() {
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
        .afterPoints = 167,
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
        .namedChoices = {{991, {{0, 6872}}, Dv7}},

        .methods = {family::Methods(), Methods()},
        .functions = family::Functions(),
        .texts = {family::Texts(), Texts()},
        .documents = Documents(),
        .responseTexts = family::ResponseTexts(),
        .documentation = family::Documentation(),
        .deviceState = family::kDeviceState,

        // At "no number"
        .endOfFixedCurrent = {{66, "00277FA00000"}},
        .trimmedTexts = family::kTrimmedTexts,
        .refreshedFloats = family::kCurrentFloats<32>,

        .transfersReadIdentity = true,
        .downloadAsksUser = true,
        .itemAnswersFromWorker = true,
        .floatsFollowEveryWrite = false,
        .pagesInTabOrder = true,
        .repeatingPages = {24, 25, 27, 45, 46, 47, 48, 49, 50},
    };
    // The reference stays valid until the statics are destroyed at exit, so callers may keep it.
    return all;
}

const DeviceDescription& Description() {
    // Tables() completes its own static before this constructor can finish. Statics are destroyed
    // in reverse order, so the tables outlive the description that was made from them.
    static const DeviceDescription description(Tables());
    return description;
}

}  // namespace dn7
