/*
 * Shows the display settings with lists cut down to what the connected device can do. Whether a
 * single value arrives or the whole page is updated, the path is the same: Offer refills the list
 * of the entry and takes out choices whose condition fails, then the base page selects the value.
 * The table kSpecial decides which choices depend on the device.
 */
#include "Tervin Dq7 Level/pages/DisplayLayout.h"

#include <algorithm>

#include "Tervin Dq7 Level/tables/Tables.h"
#include "family/pages/Rows.h"
#include "toolkit/include/ControlValues.h"
#include "toolkit/include/qoFDT_VariantConversion.h"

namespace level {
namespace {

using namespace ids;

// Choices that only some devices have.
struct SpecialChoices {
    // A row counts when both the parameter and the choice are listed in it; a choice that no row
    // mentions stays in the list.
    std::initializer_list<DWORD> parameters;
    std::initializer_list<LONG> choices;
    // A reference, so the condition must be an object that lives as long as the table, not a
    // temporary.
    const tables::When& when;
};
// Several rows may name the same parameters, each with its own condition. Choices.h has 5 and 6 as
// the level layouts and 8, 9 and 10 as weight, volume and fill height, which a device without
// level cannot show.
constexpr SpecialChoices kSpecial[] = {
    {{Anzeige_S1, Anzeige_S2, Anzeige_S3, Anzeige_S4}, {15}, pages::WithAtc},
    {{Anzeige_S1, Anzeige_S2, Anzeige_S3, Anzeige_S4}, {11}, pages::WithStaticPressure},
    {{Anzeige_S1, Anzeige_S2, Anzeige_S3, Anzeige_S4}, {10, 9, 8, 14}, Level},
    {{Anzeigemodus}, {5, 6}, Level},
    {{Hauptwert}, {8, 9, 10}, Level},
};

bool Has(const auto& list, auto value) {
    return std::ranges::find(list, value) != list.end();
}

}  // namespace

// Starts from the full list each time, so a choice removed earlier comes back once its condition
// applies again.
void DisplayLayout::Offer(size_t index, LONG shown) {
    const Entry& entry = Entries()[index];
    const HWND list = Control(entry.row->control);
    const DataSetView values = ViewShownValues();
    const LONG held = WholeNumberOf(ValidValue(entry.Id()));
    controls::Fill(list, entry.form.choices, false);
    // Runs from the end because deleting an item moves the later ones down: going forwards, after
    // deleting item 1 the old item 2 would be skipped. An empty list or an error count of -1 ends
    // the loop at once.
    for (LRESULT item = SendMessageA(list, CB_GETCOUNT, 0, 0) - 1; item >= 0; --item) {
        const auto choice =
            static_cast<LONG>(SendMessageA(list, CB_GETITEMDATA, static_cast<WPARAM>(item), 0));
        const bool isMissing = std::ranges::any_of(kSpecial, [&](const SpecialChoices& row) {
            return Has(row.parameters, entry.Id()) && Has(row.choices, choice) &&
                   !Applies(row.when, values, IsOnlineMode());
        });
        // The value being shown and the one held for the parameter stay even if the device lacks
        // them. With 9 shown and held for Hauptwert on a device without level, 8 and 10 go and 9
        // remains, so the page does not lose the setting.
        if (isMissing && choice != shown && choice != held)
            SendMessageA(list, CB_DELETESTRING, static_cast<WPARAM>(item), 0);
    }
}

// The list must be refilled first, as the base can select the value only if it is among the items.
HRESULT DisplayLayout::DisplayParameterByIndex(size_t index, const VARIANT& value) {
    Offer(index, WholeNumberOf(value));
    return DevicePage::DisplayParameterByIndex(index, value);
}

void DisplayLayout::UpdatePageControls() {
    for (size_t index = 0; index < Entries().size(); ++index) {
        CComVariant chosen;
        // The selection is read before the list is filled again, because refilling discards it.
        ReadParameterDisplayByIndex(index, &chosen);
        DisplayParameterByIndex(index, chosen);
    }
}

}  // namespace level
