/*
 * Gathers the tables of the transmitter into one object and prepares a description from it for
 * lookups. Where the whole family has entries of a kind, they are listed first and those of this
 * device after them. Tables() and Description() each make their object at the first call and
 * return the same one afterwards.
 */
#include "Tervin Dq7 DTM/tables/Dq7Tables.h"

#include "Tervin Dq7 DTM/tables/Tables.h"
#include "family/ParameterIds.h"
#include "family/Tables.h"

namespace dq7 {
namespace {

// The maker wrote its name otherwise then.
std::string_view Documentation() {
    // The text is static because callers get only a view of it; a local string would be gone when
    // the function returns.
    static const std::string text = [] {
        std::string text(family::Documentation());
        const std::string_view maker = "KEMRA";
        // Replaces the first occurrence alone. The family's text has to contain the name: if find
        // came back with npos, replace would throw std::out_of_range and the tables would not be
        // made.
        return text.replace(text.find(maker), maker.size(), "Kemra");
    }();
    return text;
}

}  // namespace

const tables::DeviceTables& Tables() {
    // The fields must keep the order in which DeviceTables declares them. The pairs in unitSignals
    // tie 286 and 331, the unit parameters that command 53 writes for pressure and temperature, to
    // the signals of a changed unit.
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
        .unitSignals = {{286, ids::press_unit_changed}, {331, ids::temp_unit_changed}},
        .differences = {297, 339},
        .available = AvailableParameters(),
        .editable = EditableParameters(),

        .signals = family::kSignals,

        .variants = Variants(),

        .methods = {family::Methods(), Methods()},
        .functions = family::Functions(),
        .texts = {family::Texts(), Texts()},
        .documents = Documents(),
        .responseTexts = family::ResponseTexts(),
        .documentation = Documentation(),
        .deviceState = family::kDeviceState,

        .endOfFixedCurrent = {{66, "002700000000"}, {40, "00000000"}},
        .trimmedTexts = family::kTrimmedTexts,
        // clang-format off
        .refreshedFloats = {
            284, 294, 296, 297, 303, 304, {306, 5}, {312, 3}, 204, 207, 208, 277, 278, 877,
            ids::drucksollwert_begin_loc, 878, ids::drucksollwert_end_loc,
            ids::trim_point_value, 879, ids::xyz_druck_loc, 865, 864},
        // clang-format on

        .transfersReadIdentity = false,
        .downloadAsksUser = false,
        .itemAnswersFromWorker = false,
        .floatsFollowEveryWrite = true,
        .pagesInTabOrder = false,
        .repeatingPages = {14, 17, 18, 19, 34, 35, 36, 37, 38, 39},
    };
    return all;
}

const DeviceDescription& Description() {
    // Tables() is complete before the description is, and local statics are destroyed in reverse
    // order, so the tables outlive the description made from them.
    static const DeviceDescription description(Tables());
    return description;
}

}  // namespace dq7
