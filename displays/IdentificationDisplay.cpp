// Which device it is: its name in large letters, and what kind below.

#include "displays/ParameterDisplay.h"

class CIdentificationDisplay : public ParameterDisplay,
                               public CComCoClass<CIdentificationDisplay, &CLSID_IdentificationDisplay> {
protected:
    void Draw(DrawList& list, SIZE size) override;
};

REGISTER_CLASS(CIdentificationDisplay, .progId = "TervinDisplays.IdentificationDisplay",
               .description = "IdentificationDisplay Ctrl");

// The order of the bindings is the layout: the first one added is the large, bold name, and the
// others follow below it.
void CIdentificationDisplay::Draw(DrawList& list, SIZE size) {
    constexpr LONG kMargin = 12;
    list.push_back({DrawItem::Kind::Rectangle, {0, 0, size.cx, size.cy}, kWhite});
    bool first = true;
    LONG y = 12;
    for (const Binding& binding : Bindings()) {
        const Known known = Find(binding.id);
        const int letters = first ? 20 : 13;
        // Each row is 6 pixels higher than its letters: the first runs from 12 to 38, the next
        // from 38 to 57.
        const RECT line{kMargin, y, size.cx - kMargin, y + letters + 6};
        if (known.Available())
            list.push_back({DrawItem::Kind::Text, line, known.Insecure() ? kGrey : kBlack,
                            TextOfValue(known.value, FormOf(binding.id)), TextPlace::Left, letters, first});
        // Moves on even if the parameter is locked. Its row stays empty, the others keep their
        // places, and a locked name doesn't pass its large letters to the next row.
        y = line.bottom;
        first = false;
    }
}
