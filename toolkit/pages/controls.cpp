/*
 * Turns coded values into the state of a control and back. Fill loads a combo box or list box from
 * enumeration entries and stores each entry's number as item data. ShowChoice and ReadChoice then
 * work with these numbers, so a selection depends on neither the text nor the place of an item.
 * Check boxes and other buttons hold no list and are handled before the lists.
 */
#include "toolkit/include/ControlValues.h"

#include <algorithm>

#include "toolkit/include/qoFDT_ValueLists.h"
#include "toolkit/values/qoFDT_ArrayElements.h"

namespace controls {
namespace {

// The messages of the two classes that show a list.
struct ListMessages {
    UINT reset, add, setData, getData, count, select, selected;
};
constexpr ListMessages kComboBox{CB_RESETCONTENT, CB_ADDSTRING, CB_SETITEMDATA, CB_GETITEMDATA,
                                 CB_GETCOUNT,     CB_SETCURSEL, CB_GETCURSEL};
constexpr ListMessages kListBox{LB_RESETCONTENT, LB_ADDSTRING, LB_SETITEMDATA, LB_GETITEMDATA,
                                LB_GETCOUNT,     LB_SETCURSEL, LB_GETCURSEL};

// The address tells the kind as well: the callers compare it with &kListBox. Null means that the
// control shows no list.
const ListMessages* ListOf(HWND control) {
    if (IsClass(control, "ComboBox")) return &kComboBox;
    return IsClass(control, "ListBox") ? &kListBox : nullptr;
}

LONG DataAt(HWND control, const ListMessages& list, LRESULT item) {
    return static_cast<LONG>(SendMessageA(control, list.getData, static_cast<WPARAM>(item), 0));
}

template <class Work>
void ForEachItem(HWND control, const ListMessages& list, const Work& work) {
    // The count is taken once, so work must not add or remove items. A negative count, an error,
    // runs no round.
    const LRESULT count = SendMessageA(control, list.count, 0, 0);
    for (LRESULT item = 0; item < count; ++item) work(item, DataAt(control, list, item));
}

// An empty variant converts to 0, so callers that must tell it from a real 0 also look at vt.
LONG NumberOf(const VARIANT& value) {
    CComVariant number;
    if (FAILED(number.ChangeType(VT_I4, &value))) return -1;
    // VARIANT_TRUE converts to -1. It becomes 1 here to match an entry with the number 1.
    return value.vt == VT_BOOL && number.lVal ? 1 : number.lVal;
}

}  // namespace

bool IsClass(HWND control, std::string_view className) {
    char name[100];
    GetClassNameA(control, name, sizeof name);
    // Setting bit 0x20 folds the case of ASCII letters, so "EDIT" equals "Edit". Names of
    // different length never match.
    return std::ranges::equal(className, std::string_view(name),
                              [](char a, char b) { return (a | 0x20) == (b | 0x20); });
}

bool IsEdit(HWND control) {
    return IsClass(control, "Edit") || IsClass(control, "RichEdit20A");
}

void Fill(HWND control, const VARIANT& choices, bool bits) {
    const ListMessages* list = ListOf(control);
    if (!list) return;
    SendMessageA(control, list->reset, 0, 0);
    const ArrayElements<BSTR> entries(choices, VT_BSTR);
    for (const BSTR text : entries) {
        const EnumEntry entry = ParseEnumEntry(ViewOf(text));
        // An entry without a bit could not be told from having nothing selected.
        if (bits && entry.value == 0) continue;
        const std::string label = ToUtf8(entry.label);
        const LRESULT item = SendMessageA(control, list->add, 0, reinterpret_cast<LPARAM>(label.c_str()));
        // A sorted list may insert the text anywhere, so the number goes to the returned index. A
        // negative index means that nothing was added.
        if (item >= 0) SendMessageA(control, list->setData, static_cast<WPARAM>(item), entry.value);
    }
}

bool ShowChoice(HWND control, const VARIANT& value, const TextForm& form) {
    const LONG number = NumberOf(value);
    const bool bits = form.valueType == VALTYPE_BITENUMERATION;
    if (IsClass(control, "Button")) {
        // For bits only the lowest one counts: 6 leaves the button unchecked, 7 checks it.
        SendMessageA(control, BM_SETCHECK, bits ? number & 1 : number != 0 && value.vt != VT_EMPTY, 0);
        return true;
    }
    const ListMessages* list = ListOf(control);
    if (!list) return false;
    if (bits && list == &kListBox) {
        SendMessageA(control, LB_SETSEL, FALSE, -1);
        // An item is selected when all its bits are set: 5 selects the masks 1, 4 and 5, but not 2
        // or 6.
        ForEachItem(control, *list, [&](LRESULT item, LONG mask) {
            if (value.vt != VT_EMPTY && mask && (mask & number) == mask)
                SendMessageA(control, LB_SETSEL, TRUE, item);
        });
        return true;
    }
    // The first of several equal numbers wins. If none fits, -1 clears the selection.
    LRESULT chosen = -1;
    ForEachItem(control, *list, [&](LRESULT item, LONG data) {
        if (chosen < 0 && value.vt != VT_EMPTY && data == number) chosen = item;
    });
    SendMessageA(control, list->select, static_cast<WPARAM>(chosen), 0);
    return true;
}

// No result means that the control is no choice at all; an empty variant means a list in which
// nothing is chosen.
std::optional<CComVariant> ReadChoice(HWND control, const TextForm& form) {
    if (IsClass(control, "Button")) {
        const bool checked = SendMessageA(control, BM_GETCHECK, 0, 0) != 0;
        return form.type == VT_BOOL ? CComVariant(checked) : CComVariant(LONG{checked});
    }
    const ListMessages* list = ListOf(control);
    if (!list) return {};
    if (form.valueType == VALTYPE_BITENUMERATION && list == &kListBox) {
        // Selected masks are joined, 1 and 4 to 5. Without a selection the answer is the number 0,
        // not an empty variant.
        DWORD bits = 0;
        ForEachItem(control, *list, [&](LRESULT item, LONG mask) {
            if (SendMessageA(control, LB_GETSEL, static_cast<WPARAM>(item), 0) > 0)
                bits |= static_cast<DWORD>(mask);
        });
        return CComVariant(bits);
    }
    const LRESULT chosen = SendMessageA(control, list->selected, 0, 0);
    return chosen < 0 ? CComVariant() : CComVariant(DataAt(control, *list, chosen));
}

}  // namespace controls
