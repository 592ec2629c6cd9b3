// A value on the scale between its two ends, and all three as numbers.

#include <cmath>

#include "displays/Numbers.h"
#include "displays/ParameterDisplay.h"

// The base class keeps the bindings, values and statuses and answers the drawing message; this
// class adds two colours and the drawing. The colours are only read in Draw, so a setter has to
// ask for a new drawing to have an effect.
class CBarDisplay : public ParameterDisplay,
                    public CComCoClass<CBarDisplay, &CLSID_BarDisplay>,
                    public IDispatchImpl<IqoFdtBarColors> {
public:
    BEGIN_COM_MAP(CBarDisplay)
    COM_INTERFACE_ENTRY_CHAIN(ParameterDisplay)
    COM_INTERFACE_ENTRY(IqoFdtBarColors)
    END_COM_MAP()

    HRESULT SetBarColor(ULONG color) override {
        m_bar = color;
        Redraw();
        return S_OK;
    }
    HRESULT SetFrameColor(ULONG color) override {
        m_frame = color;
        Redraw();
        return S_OK;
    }

protected:
    void Draw(DrawList& list, SIZE size) override;

private:
    COLORREF m_bar = RGB(0, 0, 255);
    COLORREF m_frame = kGrey;
};

REGISTER_CLASS(CBarDisplay, .progId = "TervinDisplays.BarDisplay", .description = "BarDisplay Ctrl");

namespace {

// What a parameter is for says its name: "pressureValue" between "press_bar_min" and "press_bar_max", or
// between "lowerRange_pressure" and "upperRange_pressure".
enum class Role { Value, Minimum, Maximum };
// Whatever matches neither end counts as the value, so an unexpected name is shown rather than
// dropped.
Role RoleOf(std::u16string_view name) {
    if (name.ends_with(u"_min") || name.starts_with(u"lowerRange")) return Role::Minimum;
    if (name.ends_with(u"_max") || name.starts_with(u"upperRange")) return Role::Maximum;
    return Role::Value;
}

}  // namespace

void CBarDisplay::Draw(DrawList& list, SIZE size) {
    struct Shown {
        Known known;
        std::optional<double> number;
        std::u16string text;
    } shown[3];  // by role
    // The order of the bindings doesn't matter here, only their roles. If two share a role, the
    // later one takes the place.
    for (const Binding& binding : Bindings()) {
        const Role role = RoleOf(binding.name.View());
        Shown& one = shown[static_cast<int>(role)];
        one.known = Find(binding.id);
        one.number = NumberOf(one.known.value);
        // The status is kept even without a number, since it still decides below whether to draw
        // at all.
        if (!one.number) continue;
        one.text = NumberText(*one.number, binding.decimals);
        const std::u16string unit = role == Role::Value ? UnitOf(binding.id) : u"";
        if (!unit.empty()) one.text += u" " + unit;
    }
    const auto& [value, minimum, maximum] = shown;
    // Holds back only a locked value. If no value is bound, the default entry counts as available
    // and the drawing goes on.
    if (!value.known.Available()) return;

    // A row for the value, the track, and a row for the ends.
    constexpr LONG kMargin = 12, kHeight = 58;
    // Centres the 58 pixels: a height of 100 gives top = 21. A lower control starts at 0 and loses
    // the bottom, not the value.
    const LONG top = std::max(0, (size.cy - kHeight) / 2);
    const RECT upper{kMargin, top, size.cx - kMargin, top + 16};
    const RECT track{kMargin, top + 20, size.cx - kMargin, top + 40};
    const RECT lower{kMargin, top + 44, size.cx - kMargin, top + kHeight};

    const bool insecure = value.known.Insecure();
    // Grey wins over red: a value that was not read is not also marked as invalid.
    const COLORREF valueColour = insecure ? kGrey : value.known.Invalid() ? kRed : kBlack;
    // The strict comparison also keeps the divisor of part above zero.
    const bool scaled = minimum.number && maximum.number && *minimum.number < *maximum.number;
    if (value.number)
        list.push_back({DrawItem::Kind::Text, upper, valueColour, value.text, TextPlace::Center, 13, true});
    if (value.number && !scaled) return;  // without a scale a bar would say something

    const RECT inside{track.left + 1, track.top + 1, track.right - 1, track.bottom - 1};
    // The white rectangle lies over the frame's and is one pixel smaller on each side, which
    // leaves the frame as a thin border.
    list.push_back({DrawItem::Kind::Rectangle, track, m_frame});
    list.push_back({DrawItem::Kind::Rectangle, inside, kWhite});
    // Gets here only without a number for the value, and then the track stays empty.
    if (!scaled) return;
    const COLORREF endColour = insecure ? kGrey : kBlack;
    list.push_back({DrawItem::Kind::Text, lower, endColour, minimum.text});
    list.push_back({DrawItem::Kind::Text, lower, endColour, maximum.text, TextPlace::Right});
    if (!value.number) return;

    const double part = (*value.number - *minimum.number) / (*maximum.number - *minimum.number);
    RECT bar = inside;
    // With a width of 226 the inside runs from 13 to 213. A value of 25 between 0 and 100 gives
    // part = 0.25, so the bar ends at 13 + 50 = 63. The clamp keeps it inside the track, while
    // part itself stays as it is for the arrows below.
    bar.right = bar.left + std::lround(std::clamp(part, 0.0, 1.0) * (inside.right - inside.left));
    list.push_back({DrawItem::Kind::Rectangle, bar, insecure ? kGrey : m_bar});
    // Beyond an end: an arrow points to where the value is.
    const RECT before{0, track.top, kMargin, track.bottom},
        behind{track.right, track.top, size.cx, track.bottom};
    if (part < 0) list.push_back({DrawItem::Kind::Text, before, kRed, u"<", TextPlace::Center, 11, true});
    if (part > 1) list.push_back({DrawItem::Kind::Text, behind, kRed, u">", TextPlace::Center, 11, true});
}
