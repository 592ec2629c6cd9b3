// A page of the family with the changes of a library.

#include <algorithm>

#include "toolkit/include/CommonParameters.h"
#include "toolkit/include/DeviceDescription.h"
#include "toolkit/include/LibraryPages.h"

using namespace pages;

namespace {

// Takes the place of a missing change table, so that the constructor can read the changes without
// testing for null.
constexpr PageChanges kNoChanges;
constexpr DWORD kPageStyle = WS_CHILD | DS_SETFONT;  // hidden until it is chosen

// The rows of the page, or those of the library, in which an empty one stands for all of the page's.
template <class Row, class IsEmpty>
std::vector<Row> RowsOf(std::span<const Row> page, std::span<const Row> library, IsEmpty isEmpty) {
    // With the page rows A, B and the library rows X, empty, Y the result is X, A, B, Y. Without
    // an empty row the library replaces the page's rows altogether; an empty library leaves them
    // as they are.
    std::vector<Row> rows;
    if (library.empty()) rows.assign(page.begin(), page.end());
    for (const Row& row : library) {
        if (isEmpty(row))
            rows.insert(rows.end(), page.begin(), page.end());
        else
            rows.push_back(row);
    }
    return rows;
}

// Changes ASCII letters only and so does not depend on the locale.
std::string Upper(std::string text) {
    for (char& letter : text)
        if (letter >= 'a' && letter <= 'z') letter -= 'a' - 'A';
    return text;
}

}  // namespace

// Merges the page with the changes of the library. A list of dynamic or cyclic parameters from the
// library replaces the page's list, whereas names are added to it. Class and interface ids that
// cannot be parsed become the zero GUID, which Check reports later. Many members are built from
// page and changes, so these two must stay declared ahead of them.
PageModel::PageModel(const DtmProfile& library, const PageEntry& row)
    : profile(library),
      entry(row),
      page(*row.page),
      changes(row.changes ? *row.changes : kNoChanges),
      classId(GuidFromText(row.classId).value_or(GUID{})),
      interfaceId(GuidFromText(row.interfaceId).value_or(GUID{})),
      progId(row.progId),
      description(page.description ? page.description : std::string(page.word) + " Ctrl"),
      helpText(Upper(page.word) + " Help"),
      documentationText(Upper(page.word) + " DocString"),
      dynamic(changes.dynamic.size() ? changes.dynamic : page.dynamic),
      cyclic(changes.cyclic.size() ? changes.cyclic : page.cyclic),
      params(RowsOf(page.params, changes.params, [](const ParamRow& each) { return !each.id; })),
      names(page.names.begin(), page.names.end()),
      buttons(RowsOf(page.buttons, changes.buttons, [](const ButtonRow& each) { return !each.control; })),
      rows(RowsOf(page.dialog, changes.dialog, [](const ControlRow& each) { return !each.count; })) {
    names.insert(names.end(), changes.names.begin(), changes.names.end());
    const std::string_view control = profile.controlProgId;
    // A progId without a dot takes over the first part of the control's: "Lib.Main" and "Trend"
    // give "Lib.Trend". If the control has no dot either, npos + 1 wraps to 0 and nothing is put
    // in front.
    if (progId.find('.') == progId.npos) progId.insert(0, control.substr(0, control.find('.') + 1));
    // The user goes through the page from top to bottom.
    std::vector<ControlRow> ordered(rows);
    // Sorts a copy, so rows keeps the order of the tables. Rows at the same height keep their
    // order too, and the items of a row stay together. Each row needs at least one item, as its
    // first one gives the height.
    std::ranges::stable_sort(ordered, {}, [](const ControlRow& each) { return each.items[0].y; });
    for (const ControlRow& each : ordered) items.insert(items.end(), each.items, each.items + each.count);
    // Comes last because it takes the finished items. Adding 1 to the script number keeps a script
    // of 0 from giving the dialog id 0. WS_EX_CONTROLPARENT lets the Tab key of a surrounding
    // dialog reach the controls inside the page.
    dialog = {.id = page.dialogId ? page.dialogId : static_cast<int>(page.script) + 1,
              .width = entry.Width(),
              .height = entry.Height(),
              .style = kPageStyle,
              .items = items,
              .exStyle = WS_EX_CONTROLPARENT};
}

// A menu set by the library wins, even over a page without a position. Otherwise a negative
// position gives 0, and position 3 after a firstPage of 100 gives 103.
DWORD PageModel::Menu() const {
    if (changes.menu) return changes.menu;
    return entry.position < 0 ? 0 : profile.device().Tables().firstPage + static_cast<DWORD>(entry.position);
}

// --- The check of the tables ------------------------------------------------------------------------------

namespace {

// FaultsOf looks up each of these in the device and reports those it cannot find.
constexpr DWORD kOfEveryDevice[] = {
    common::Tag,          common::FrameLabel,   common::OnlineHolds,     common::UploadRuns,
    common::DownloadRuns, common::Connection,   common::OnlinePagesOpen, common::Progress,
    common::DataSetState, common::DeviceName,   common::DeviceKind,      common::LongFrameRequired,
    common::ShortAddress, common::LongAddress,  common::StatusWord,      common::DeviceStatus,
    common::DeviceType,   common::ResponseCode, common::DeviceId,        common::LoopCurrent,
};

// Collects the faults of one page instead of stopping at the first. It keeps only a reference to
// the model, which must outlive it.
class Check {
public:
    explicit Check(const PageModel& model) : m_model(model) {}

    std::vector<std::string> Faults() {
        if (m_model.classId == GUID{}) Report("has no class id");
        if (m_model.interfaceId == GUID{}) Report("has no interface id");
        for (const ParamRow& row : m_model.params) {
            Expect(row.control, "a parameter");
            Expect(row.details.unit, "a unit");
            Expect(row.details.label, "a label");
        }
        for (const ButtonRow& row : m_model.buttons) Expect(row.control, "a button");
        // A cyclic parameter needs a row of its own among the merged ones, so a library that
        // replaces the rows can cause this fault.
        for (const DWORD id : m_model.cyclic)
            if (std::ranges::find(m_model.params, id, &ParamRow::id) == m_model.params.end())
                Report("reads " + std::to_string(id) + " in a cycle, but has no row for it");
        for (const std::string& fault : FindPageFaults({&m_model.dialog, 1})) Report(fault);
        // Moves the list out, so one Check is good for one call.
        return std::move(m_faults);
    }

private:
    void Report(const std::string& fault) { m_faults.push_back(m_model.progId + ": " + fault); }
    void Expect(int control, const char* what) {
        // Control 0 means that the row names none, which is allowed.
        if (control && std::ranges::find(m_model.items, control, &DialogItem::id) == m_model.items.end())
            Report("the dialog lacks " + std::to_string(control) + " of " + what);
    }

    const PageModel& m_model;
    std::vector<std::string> m_faults;
};

}  // namespace

// Checks the device first, then every page by itself, and finally the pages against each other. An
// empty result means that no fault was found.
std::vector<std::string> FaultsOf(const DtmProfile& profile, std::span<const PageEntry> entries) {
    std::vector<std::string> faults;
    for (const DWORD id : kOfEveryDevice)
        if (!profile.device().Find(id))
            faults.push_back("parameter " + std::to_string(id) +
                             " is missing, which every device has (CommonParameters.h)");
    std::vector<std::string_view> classIds;
    std::vector<int> dialogs, positions;
    // The first page with a value passes and each later one is reported, so the message names the
    // later page. The lists live outside the loop to compare across pages.
    const auto expectNew = [&](auto& known, const auto& value, const PageEntry& entry, const char* what) {
        if (std::ranges::find(known, value) != known.end())
            faults.push_back(std::string(entry.progId) + ": another page has its " + what);
        known.push_back(value);
    };
    for (const PageEntry& entry : entries) {
        const PageModel model(profile, entry);
        for (std::string& fault : Check(model).Faults()) faults.push_back(std::move(fault));
        // The view points into the entry and not into the model, which is gone after each round.
        expectNew(classIds, std::string_view(entry.classId), entry, "class id");
        expectNew(dialogs, model.dialog.id, entry, "dialog");
        // Both positions go into one list, so a second position also collides with the first
        // position of another page, or with that of its own. Negative ones mean no position and
        // may repeat.
        for (const int position : {entry.position, entry.secondPosition})
            if (position >= 0) expectNew(positions, position, entry, "position");
    }
    return faults;
}
