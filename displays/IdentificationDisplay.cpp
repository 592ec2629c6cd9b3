// Which device it is: its name in large letters, and what kind below.

#include "displays/ParameterDisplay.h"
#include "toolkit/include/qoFDT_ValueLists.h"

class CIdentificationDisplay : public ParameterDisplay,
                               public CComCoClass<CIdentificationDisplay, &CLSID_IdentificationDisplay> {
protected:
    void Draw(DrawList& list, SIZE size) override;

private:
    std::u16string TextOf(ULONG id, const VARIANT& value) const;
};

REGISTER_CLASS(CIdentificationDisplay, .progId = "TervinDisplays.IdentificationDisplay",
               .description = "IdentificationDisplay Ctrl");

void CIdentificationDisplay::Draw(DrawList& list, SIZE size) {
    constexpr LONG kMargin = 12;
    list.push_back({DrawItem::Kind::Rectangle, {0, 0, size.cx, size.cy}, kWhite});
    bool first = true;
    LONG y = 12;
    for (const Binding& binding : Bindings()) {
        const Known known = Find(binding.id);
        const int letters = first ? 20 : 13;
        const RECT line{kMargin, y, size.cx - kMargin, y + letters + 6};
        if (known.Available())
            list.push_back({DrawItem::Kind::Text, line, known.Insecure() ? kGrey : kBlack,
                            TextOf(binding.id, known.value), TextPlace::Left, letters, first});
        y = line.bottom;
        first = false;
    }
}

// The label of an enumeration's value, else the value itself.
std::u16string CIdentificationDisplay::TextOf(ULONG id, const VARIANT& value) const {
    if (value.vt == VT_EMPTY) return {};
    CComVariant number, text;
    if (value.vt != VT_BSTR && SUCCEEDED(number.ChangeType(VT_I4, &value))) {
        LONG index = 0;
        CComBSTR label;
        if (FindEnumEntryByValue(Choices(id), number.lVal, &index, &label))
            return std::u16string(label.View());
    }
    return SUCCEEDED(text.ChangeType(VT_BSTR, &value)) ? std::u16string(ViewOf(text.bstrVal))
                                                       : std::u16string();
}
