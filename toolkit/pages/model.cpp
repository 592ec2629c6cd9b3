// A page of the family with the changes of a library.

#include <algorithm>

#include "toolkit/include/DeviceDescription.h"
#include "toolkit/include/LibraryPages.h"

using namespace pages;

namespace {

constexpr DWORD kPageStyle = WS_CHILD | DS_SETFONT;  // hidden until it is chosen

bool HasControl(const ControlRow& row, int control) {
    return std::any_of(row.items, row.items + row.count,
                       [&](const DialogItem& item) { return item.id == control; });
}

// Answers whether the target was there.
bool Make(const Change& change, std::vector<ParamRow>& params, std::vector<ControlRow>& rows,
          std::vector<ButtonRow>& buttons) {
    const auto parameter = std::ranges::find(params, change.target, &ParamRow::id);
    const auto row = std::ranges::find_if(rows, [&](const ControlRow& each) {
        return HasControl(each, change.what == Change::ReplaceRow ? change.row.items[0].id
                                                                  : static_cast<int>(change.target));
    });
    switch (change.what) {
        case Change::ReplaceParam: {
            const auto same = std::ranges::find_if(params, [&](const ParamRow& each) {
                return each.id == change.param.id && each.control == change.param.control;
            });
            if (same == params.end()) return false;
            *same = change.param;
            return true;
        }
        case Change::AddParamAfter:
            if (parameter == params.end()) return false;
            params.insert(parameter + 1, change.param);
            return true;
        case Change::DropParam:
            return std::erase_if(params, [&](const ParamRow& each) { return each.id == change.target; }) > 0;
        case Change::ReplaceRow:
            if (row == rows.end()) return false;
            *row = change.row;
            return true;
        case Change::AddRowAfter:
            if (row == rows.end()) return false;
            rows.insert(row + 1, change.row);
            return true;
        case Change::DropRow:
            if (row == rows.end()) return false;
            rows.erase(row);
            return true;
        case Change::ReplaceButton: {
            const auto same = std::ranges::find(buttons, change.button.control, &ButtonRow::control);
            if (same == buttons.end()) return false;
            *same = change.button;
            return true;
        }
    }
    return false;
}

std::string Upper(std::string text) {
    for (char& letter : text)
        if (letter >= 'a' && letter <= 'z') letter -= 'a' - 'A';
    return text;
}

}  // namespace

PageModel::PageModel(const DtmProfile& library, const PageEntry& row)
    : profile(library),
      entry(row),
      page(*row.page),
      classId(GuidFromText(row.classId).value_or(GUID{})),
      interfaceId(GuidFromText(row.interfaceId).value_or(GUID{})),
      progId(row.progId),
      description(page.description ? page.description : std::string(page.word) + " Ctrl"),
      helpText(Upper(page.word) + " Help"),
      documentationText(Upper(page.word) + " DocString"),
      params(page.params.begin(), page.params.end()),
      buttons(page.buttons.begin(), page.buttons.end()) {
    const std::string_view control = profile.controlProgId;
    if (progId.find('.') == progId.npos) progId.insert(0, control.substr(0, control.find('.') + 1));

    std::vector<ControlRow> rows(page.dialog.begin(), page.dialog.end());
    for (const Change& change : row.changes) Make(change, params, rows, buttons);
    for (const ControlRow& each : rows) items.insert(items.end(), each.items, each.items + each.count);
    dialog = {.id = page.dialogId ? page.dialogId : static_cast<int>(page.script) + 1,
              .width = row.width ? row.width : page.width,
              .height = row.height ? row.height : page.height,
              .style = kPageStyle,
              .items = items,
              .exStyle = WS_EX_CONTROLPARENT};
}

DWORD PageModel::Menu() const {
    return entry.position < 0 ? 0 : profile.device().Tables().firstPage + static_cast<DWORD>(entry.position);
}

// --- The check of the tables ------------------------------------------------------------------------------

namespace {

class Check {
public:
    explicit Check(const PageModel& model) : m_model(model) {}

    std::vector<std::string> Faults() {
        if (m_model.classId == GUID{}) Report("has no class id");
        if (m_model.interfaceId == GUID{}) Report("has no interface id");
        if (m_model.entry.changes.size()) CheckChanges();
        for (const ParamRow& row : m_model.params) {
            Expect(row.control, "a parameter");
            Expect(row.details.unit, "a unit");
            Expect(row.details.label, "a label");
        }
        for (const ButtonRow& row : m_model.buttons) Expect(row.control, "a button");
        for (const DWORD id : m_model.page.cyclic)
            if (std::ranges::find(m_model.params, id, &ParamRow::id) == m_model.params.end())
                Report("reads " + std::to_string(id) + " in a cycle, but has no row for it");
        for (const std::string& fault : FindPageFaults({&m_model.dialog, 1})) Report(fault);
        return std::move(m_faults);
    }

private:
    void Report(const std::string& fault) { m_faults.push_back(m_model.progId + ": " + fault); }
    void Expect(int control, const char* what) {
        if (control && std::ranges::find(m_model.items, control, &DialogItem::id) == m_model.items.end())
            Report("the dialog lacks " + std::to_string(control) + " of " + what);
    }
    void CheckChanges() {
        std::vector<ParamRow> params(m_model.page.params.begin(), m_model.page.params.end());
        std::vector<ControlRow> rows(m_model.page.dialog.begin(), m_model.page.dialog.end());
        std::vector<ButtonRow> buttons(m_model.page.buttons.begin(), m_model.page.buttons.end());
        int number = 0;
        for (const Change& change : m_model.entry.changes) {
            ++number;
            if (!Make(change, params, rows, buttons))
                Report("change " + std::to_string(number) + " does not find its target");
        }
    }

    const PageModel& m_model;
    std::vector<std::string> m_faults;
};

}  // namespace

std::vector<std::string> FaultsOf(const DtmProfile& profile, std::span<const PageEntry> entries) {
    std::vector<std::string> faults;
    std::vector<std::string_view> classIds;
    std::vector<int> dialogs, positions;
    const auto expectNew = [&](auto& known, const auto& value, const PageEntry& entry, const char* what) {
        if (std::ranges::find(known, value) != known.end())
            faults.push_back(std::string(entry.progId) + ": another page has its " + what);
        known.push_back(value);
    };
    for (const PageEntry& entry : entries) {
        const PageModel model(profile, entry);
        for (std::string& fault : Check(model).Faults()) faults.push_back(std::move(fault));
        expectNew(classIds, std::string_view(entry.classId), entry, "class id");
        expectNew(dialogs, model.dialog.id, entry, "dialog");
        if (entry.position >= 0) expectNew(positions, entry.position, entry, "position");
    }
    return faults;
}
