// The bits of a status parameter, a line each; those that are set are red.

#include "displays/ParameterDisplay.h"
#include "toolkit/include/qoFDT_ValueLists.h"

class CStatusDisplay : public ParameterDisplay, public CComCoClass<CStatusDisplay, &CLSID_StatusDisplay> {
protected:
    void Draw(DrawList& list, SIZE size) override;
};

REGISTER_CLASS(CStatusDisplay, .progId = "TervinDisplays.StatusDisplay", .description = "StatusDisplay Ctrl");

namespace {

struct Line {
    std::u16string text;
    bool set;
};

// The texts of the parameter's enumeration, then each set bit that has none.
std::vector<Line> LinesOf(const CComVariant& choices, ULONG bits, const std::u16string& unknown) {
    std::vector<Line> lines;
    LONG count = 0;
    GetStringArrayCount(choices, &count);
    ULONG named = 0;
    for (LONG i = 0; i < count; ++i) {
        LONG value = 0;
        CComBSTR label;
        if (FAILED(GetEnumEntryByIndex(choices, i, &value, &label)) || value == 0) continue;
        const auto mask = static_cast<ULONG>(value);
        lines.push_back({std::u16string(label.View()), (bits & mask) == mask});
        named |= mask;
    }
    for (ULONG bit = 1; bit; bit <<= 1)
        if (bits & ~named & bit) lines.push_back({unknown + FormatText(u" 0x%02X", bit), true});
    return lines;
}

}  // namespace

void CStatusDisplay::Draw(DrawList& list, SIZE size) {
    if (Bindings().empty()) return;
    const ULONG id = Bindings().front().id;
    const Known known = Find(id);
    if (!known.Available()) return;

    CComVariant value;
    const bool readable = known.value.vt != VT_EMPTY && SUCCEEDED(value.ChangeType(VT_I8, &known.value));
    const std::vector<Line> lines =
        LinesOf(FormOf(id).choices, readable ? static_cast<ULONG>(value.llVal) : 0,
                Translated(u"StatusDisplay_Unknown", u"Unknown status"));
    if (lines.empty()) return;

    // As many columns as the height asks for.
    constexpr LONG kLineHeight = 14;
    const LONG count = static_cast<LONG>(lines.size());
    const LONG fit = std::max(1, size.cy / kLineHeight);
    const LONG columns = (count + fit - 1) / fit;
    const LONG rows = (count + columns - 1) / columns;
    const LONG width = size.cx / columns;
    // Bits that nobody has read yet must not look like bits that are not set.
    const bool insecure = !readable || known.Insecure();
    for (LONG i = 0; i < count; ++i) {
        const LONG x = i / rows * width, y = i % rows * kLineHeight;
        const Line& line = lines[static_cast<std::size_t>(i)];
        if (line.set)
            list.push_back({DrawItem::Kind::Rectangle, {x, y, x + width - 2, y + kLineHeight - 1}, kRed});
        const COLORREF colour = line.set ? kWhite : insecure ? kGrey : kBlack;
        list.push_back(
            {DrawItem::Kind::Text, {x + 4, y, x + width - 4, y + kLineHeight - 1}, colour, line.text});
    }
}
