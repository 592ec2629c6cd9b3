// The line at the foot of a DTM's window: how the DTM is connected, what the pages edit, and what is going
// on.

#include <algorithm>
#include <map>
#include <vector>

#include "platform/platform.h"
#include "platform/window/control.h"
#include "platform/window/controls.h"
#include "platform/window/drawing.h"
#include "toolkit/include/interfaces/Displays.h"
#include "toolkit/include/interfaces/Translation.h"

// The frame tells a value per field through SetStatus, and the maps keep it until WM_GETDRAWING
// asks OnDraw for the picture. SetValueText, SetBlinking and Translate change how a stored value
// looks, not the value itself, so they may come before or after it.
class CStatusControl : public CComObjectRootEx<CComSingleThreadModel>,
                       public CComCoClass<CStatusControl, &CLSID_StatusControl>,
                       public IDispatchImpl<IqoFdtStatusControl>,
                       public CControl {
public:
    BEGIN_COM_MAP(CStatusControl)
    COM_INTERFACE_ENTRY(IqoFdtStatusControl)
    COM_INTERFACE_ENTRY(IDispatch)
    COM_INTERFACE_ENTRY_CHAIN(CControl)
    END_COM_MAP()

    BEGIN_MSG_MAP(CStatusControl)
    MESSAGE_HANDLER(WM_GETDRAWING, OnDraw)
    END_MSG_MAP()

    CStatusControl();

    // All fields are there from the start.
    HRESULT AddField(LONG, LONG) override { return S_OK; }
    HRESULT SetValueText(LONG field, LONG value, LONG, LONG, BSTR text, BSTR tip) override;
    HRESULT SetStatus(LONG field, LONG value) override;
    HRESULT SetBlinking(LONG field, LONG mode, LONG milliseconds, LONG) override;
    HRESULT Translate(IqoFdtTranslation* translation, VARIANT_BOOL* done) override;

private:
    struct ValueText {
        CComBSTR text, tip;
    };

    LRESULT OnDraw(UINT, WPARAM, LPARAM list, BOOL&);
    void DrawProgress(DrawList& list, const RECT& place) const;
    // The view points into m_texts or m_words. It holds only until SetValueText or Translate
    // changes them, so copy it before keeping it, as the drawing does.
    std::u16string_view TextOf(LONG field) const;  // in words, if it has some
    void ShowTip();
    // Marks the window as out of date and returns; the picture is built later, when OnDraw is
    // asked for it.
    void Redraw() { InvalidateRect(m_hWnd, nullptr, TRUE); }

    std::map<LONG, LONG> m_values;                       // by field
    // The value is part of the key, so a text stays known while the field shows another value and
    // is used again when the field returns to it.
    std::map<std::pair<LONG, LONG>, ValueText> m_texts;  // by field and value: what the frame calls it
    // Runs parallel to kWords: the word at an index belongs to the field and value at the same
    // index there. Its length must not change after the constructor.
    std::vector<std::u16string> m_words;                 // the control's own, in the user's language
    std::map<LONG, LONG> m_blinking;                     // by field, in milliseconds
    HWND m_tip = nullptr;
};

REGISTER_CLASS(CStatusControl, .progId = "TervinDisplays.StatusControl", .description = "StatusControl Ctrl");

namespace {

// Progress shares its numbers with these codes: 1 means waiting and not one percent, and 101 and
// 102 lie beyond the percentages.
constexpr LONG kBusy = 1, kBusyToo = 102, kOff = 0, kOffToo = 101;
constexpr LONG kOfflineLocked = 2;                 // the last mode without a device
// TextOf swaps the first for the second while the mode is offline, so that the line does not speak
// of writing to a device.
constexpr LONG kOnApply = 2, kOnApplyOffline = 3;  // the first is told in every mode

struct Word {
    LONG field;
    LONG value;
    const char16_t* english;
    const char16_t* name;  // in the translation file
};
// The mixed modes are sums: 5 is 1 and 4, 10 is 2 and 8. Both lie above kOfflineLocked and so do
// not count as offline. A field and value may stand here once only, since TextOf takes the first
// match.
constexpr Word kWords[] = {
    {kStatusDtmState, 1, u"Going online", u"GoingOnline"},
    {kStatusDtmState, 2, u"Online", u"Online"},
    {kStatusDtmState, 3, u"Going offline", u"GoingOffline"},
    {kStatusDtmState, 4, u"Offline", u"Offline"},
    {kStatusCyclicUpdate, 1, u"Cyclic update on", u"CyclicUpdateOn"},
    {kStatusCyclicUpdate, 2, u"Cyclic update off", u"CyclicUpdateOff"},
    {kStatusMode, 1, u"Offline parameters", u"OfflineParameters"},
    {kStatusMode, 2, u"Offline parameters, locked", u"OfflineParametersLocked"},
    {kStatusMode, 4, u"Online parameters", u"OnlineParameters"},
    {kStatusMode, 8, u"Online parameters, locked", u"OnlineParametersLocked"},
    {kStatusMode, 5, u"Mixed parameters", u"MixedParameters"},
    {kStatusMode, 10, u"Mixed parameters, locked", u"MixedParametersLocked"},
    {kStatusDataSet, 0, u"Default values", u"DefaultValues"},
    {kStatusDataSet, 1, u"Modified values", u"ModifiedValues"},
    {kStatusDataSet, 2, u"Invalid values", u"InvalidValues"},
    {kStatusDataSet, 3, u"All values loaded", u"AllValuesLoaded"},
    {kStatusImmediateWrite, 1, u"Writes immediately", u"WritesImmediately"},
    {kStatusImmediateWrite, kOnApply, u"Writes on Apply", u"WritesOnApply"},
    {kStatusImmediateWrite, kOnApplyOffline, u"Stores on Apply", u"StoresOnApply"},
    {kStatusProgress, kBusy, u"Please wait", u"PleaseWait"},
    {kStatusProgress, kBusyToo, u"Please wait", u"PleaseWait"},
};

// From the left. Progress has the rest.
struct Cell {
    LONG field;
    LONG width;
};
// Together 624 pixels. With kProgressWidth a window needs 764 to show them all.
constexpr Cell kCells[] = {{kStatusDtmState, 90},
                           {kStatusCyclicUpdate, 122},
                           {kStatusMode, 168},
                           {kStatusDataSet, 110},
                           {kStatusImmediateWrite, 134}};
constexpr LONG kProgressWidth = 140;

}  // namespace

CStatusControl::CStatusControl() {
    for (const Word& word : kWords) m_words.emplace_back(word.english);
}

// --- What the frame tells ---------------------------------------------------------------------------------

HRESULT CStatusControl::SetStatus(LONG field, LONG value) {
    return Guarded([&] {
        // A field that was never told has no entry, and its cell stays blank; that differs from a
        // stored 0, which can have a word of its own.
        m_values[field] = value;
        if (field == kStatusProgress) ShowTip();
        Redraw();
        return S_OK;
    });
}

HRESULT CStatusControl::SetValueText(LONG field, LONG value, LONG, LONG, BSTR text, BSTR tip) {
    return Guarded([&] {
        // The same field and value told again replaces the earlier text. An empty text counts too:
        // it hides the control's own word, and for progress it brings back the bar.
        m_texts[{field, value}] = {CComBSTR(ViewOf(text)), CComBSTR(ViewOf(tip))};
        // Called for each field, because ShowTip itself looks up whether the current progress
        // value has a tip.
        ShowTip();
        Redraw();
        return S_OK;
    });
}

HRESULT CStatusControl::SetBlinking(LONG field, LONG mode, LONG milliseconds, LONG) {
    constexpr LONG kBlinks = 2, kShortest = 100;
    return Guarded([&] {
        // A time of 0 stands for no blinking, so any other mode turns it off. In the blinking mode
        // 50 milliseconds become 100, and a zero or negative time can not switch it off by
        // accident.
        m_blinking[field] = mode == kBlinks ? std::max(milliseconds, kShortest) : 0;
        Redraw();
        return S_OK;
    });
}

// The service is not held: it is the DTM's, and each change of the language calls this again.
HRESULT CStatusControl::Translate(IqoFdtTranslation* translation, VARIANT_BOOL* done) {
    if (!translation || !done) return E_POINTER;
    *done = VARIANT_FALSE;
    return Guarded([&] {
        // A word that is not found goes back to English instead of staying as it was; otherwise a
        // change of language would leave words of the previous one in the line. Missing words do
        // not make the call fail, and done is still set at the end.
        for (std::size_t i = 0; i < m_words.size(); ++i) {
            CComBSTR text;
            VARIANT_BOOL found = VARIANT_FALSE;
            const CComBSTR path(std::u16string(u"localization/StringList/StatusControl_") + kWords[i].name);
            const bool known = SUCCEEDED(translation->Translate(path, &text, &found)) && found;
            m_words[i] = known ? std::u16string(text.View()) : kWords[i].english;
        }
        Redraw();
        *done = VARIANT_TRUE;
        return S_OK;
    });
}

void CStatusControl::ShowTip() {
    if (!m_hWnd) return;
    const auto value = m_values.find(kStatusProgress);
    // An entry of m_values is a field with its value, which is just the key of m_texts.
    const auto text = value == m_values.end() ? m_texts.end() : m_texts.find(*value);
    std::string tip = text == m_texts.end() ? std::string() : ToUtf8(text->second.tip.View());
    TOOLINFOA tool{.cbSize = sizeof tool, .uFlags = TTF_SUBCLASS, .hwnd = m_hWnd, .lpszText = tip.data()};
    // The tip window is made with the first tip that has text. Once it exists, an empty tip is
    // sent as well, since it must replace the old one.
    const bool first = !IsWindow(m_tip);
    if (first && tip.empty()) return;
    if (first)
        m_tip = CreateWindowExA(WS_EX_TOPMOST, "tooltips_class32", nullptr, 0x80000003, CW_USEDEFAULT, 0, 0,
                                0, m_hWnd, 0, nullptr, nullptr);
    SendMessageA(m_tip, first ? TTM_ADDTOOLA : TTM_UPDATETIPTEXTA, 0, reinterpret_cast<LPARAM>(&tool));
}

// --- What people see --------------------------------------------------------------------------------------

std::u16string_view CStatusControl::TextOf(LONG field) const {
    const auto value = m_values.find(field);
    if (value == m_values.end()) return {};
    const auto text = m_texts.find(*value);
    // What the frame calls a value goes before the control's own words.
    if (text != m_texts.end()) return text->second.text.View();
    LONG number = value->second;
    const auto mode = m_values.find(kStatusMode);
    // A mode not told yet counts as online. With mode 2 an immediate-write value of 2 becomes 3
    // and reads "Stores on Apply"; with mode 4 it stays "Writes on Apply".
    const bool isOffline = mode != m_values.end() && mode->second <= kOfflineLocked;
    if (field == kStatusImmediateWrite && number == kOnApply && isOffline) number = kOnApplyOffline;
    for (std::size_t i = 0; i < m_words.size(); ++i)
        if (kWords[i].field == field && kWords[i].value == number) return m_words[i];
    return {};
}

LRESULT CStatusControl::OnDraw(UINT, WPARAM, LPARAM parameter, BOOL&) {
    DrawList& list = *reinterpret_cast<DrawList*>(parameter);
    RECT client{};
    GetClientRect(m_hWnd, &client);
    const COLORREF line = RGB(160, 160, 160);
    list.push_back({DrawItem::Kind::Line, {0, 0, client.right, 0}, line});
    LONG x = 0;
    for (const Cell& cell : kCells) {
        // Stops at the first cell that does not fit, so a later, narrower one never moves up into
        // its place. At 500 pixels 360 are left for cells: 90 and 122 fit, the next would end at
        // 380, and progress starts after 212.
        if (x + cell.width > client.right - kProgressWidth) break;  // a narrow window shows the first ones
        const RECT place{x + 6, 4, x + cell.width - 2, client.bottom - 2};
        list.push_back({DrawItem::Kind::Text, place, 0, std::u16string(TextOf(cell.field))});
        x += cell.width;
        list.push_back({DrawItem::Kind::Line, {x, 4, x, client.bottom - 4}, line});
    }
    DrawProgress(list, {x + 6, 4, client.right - 6, client.bottom - 3});
    return 0;
}

void CStatusControl::DrawProgress(DrawList& list, const RECT& place) const {
    const auto value = m_values.find(kStatusProgress);
    // Has to come before the percentage, where 101 would be cut to 100 and show a full bar.
    if (value == m_values.end() || value->second == kOff || value->second == kOffToo) return;
    const auto blinking = m_blinking.find(kStatusProgress);
    const int blinkTime = blinking == m_blinking.end() ? 0 : blinking->second;
    // Any text, from the frame or from kWords, takes the place of the bar. That is how 1 and 102
    // show "Please wait" and never reach the percentage.
    if (const std::u16string text(TextOf(kStatusProgress)); !text.empty()) {
        list.push_back(
            {DrawItem::Kind::Text, place, RGB(0, 0, 160), text, TextPlace::Left, 11, true, blinkTime});
        return;
    }
    // What is left is a percentage. 150 is drawn as 100 and a negative number as 0, so the filled
    // part stays inside its frame; 40 in a place 300 wide fills 120.
    const LONG percent = std::clamp(value->second, 0, 100);
    RECT done = place;
    done.right = place.left + (place.right - place.left) * percent / 100;
    list.push_back({DrawItem::Kind::Rectangle, place, RGB(255, 255, 255)});
    list.push_back({DrawItem::Kind::Rectangle, done, RGB(150, 200, 255)});
    list.push_back({DrawItem::Kind::Text, place, 0, FormatText(u"%d %%", percent), TextPlace::Center});
}
