#include "frame/view/Keys.h"

#include <utility>

#include "frame/view/Clipboard.h"
#include "platform/window/input.h"

namespace {

constexpr int kUnnamed = 0xE7;  // a key that is only known by what it types

constexpr std::pair<int, int> kKeys[] = {
    {Qt::Key_Backspace, VK_BACK},  {Qt::Key_Tab, VK_TAB},       {Qt::Key_Backtab, VK_TAB},
    {Qt::Key_Return, VK_RETURN},   {Qt::Key_Enter, VK_RETURN},  {Qt::Key_Shift, VK_SHIFT},
    {Qt::Key_Control, VK_CONTROL}, {Qt::Key_Alt, VK_MENU},      {Qt::Key_Escape, VK_ESCAPE},
    {Qt::Key_PageUp, VK_PRIOR},    {Qt::Key_PageDown, VK_NEXT}, {Qt::Key_End, VK_END},
    {Qt::Key_Home, VK_HOME},       {Qt::Key_Left, VK_LEFT},     {Qt::Key_Up, VK_UP},
    {Qt::Key_Right, VK_RIGHT},     {Qt::Key_Down, VK_DOWN},     {Qt::Key_Delete, VK_DELETE},
};

int KeyOf(const QKeyEvent& event) {
    const int key = event.key();
    if ((key >= Qt::Key_0 && key <= Qt::Key_9) || (key >= Qt::Key_A && key <= Qt::Key_Z) ||
        key == Qt::Key_Space)
        return key;
    if (key >= Qt::Key_F1 && key <= Qt::Key_F24) return VK_F1 + key - Qt::Key_F1;
    for (const auto& [qt, own] : kKeys)
        if (key == qt) return own;
    return kUnnamed;
}

// --- Dead keys ------------------------------------------------------------------------------------------

// An accent waits for its letter. Desktops do this themselves only in some languages.

constexpr struct {
    int key;
    char16_t accent;  // combines with the letter before it
    char16_t alone;
} kAccents[] = {
    {Qt::Key_Dead_Grave, 0x0300, u'`'},       {Qt::Key_Dead_Acute, 0x0301, 0x00B4},
    {Qt::Key_Dead_Circumflex, 0x0302, u'^'},  {Qt::Key_Dead_Tilde, 0x0303, u'~'},
    {Qt::Key_Dead_Diaeresis, 0x0308, 0x00A8}, {Qt::Key_Dead_Abovering, 0x030A, 0x00B0},
    {Qt::Key_Dead_Caron, 0x030C, 0x02C7},     {Qt::Key_Dead_Cedilla, 0x0327, 0x00B8},
};

char16_t waitingAccent = 0;

char16_t AccentOf(const QKeyEvent& event) {
    for (const auto& each : kAccents)
        if (event.key() == each.key) return each.accent;
    return 0;
}

// The letter with the accent before it; both when there is no such letter, and a blank gives the accent
// alone.
QString Compose(const QString& text) {
    const char16_t accent = std::exchange(waitingAccent, 0);
    if (!accent) return text;
    const QString composed = (text + QChar(accent)).normalized(QString::NormalizationForm_C);
    if (composed.size() == text.size() && text != " ") return composed;
    for (const auto& each : kAccents)
        if (each.accent == accent) return QChar(each.alone) + (text == " " ? QString() : text);
    return text;
}

}  // namespace

unsigned ModifiersOf(Qt::KeyboardModifiers modifiers) {
    return (modifiers & Qt::ShiftModifier ? kShift : 0) | (modifiers & Qt::ControlModifier ? kControl : 0) |
           (modifiers & Qt::AltModifier ? kAlt : 0);
}

void SendKey(const QKeyEvent& event) {
    const bool down = event.type() == QEvent::KeyPress;
    if (!down && event.isAutoRepeat()) return;  // it is still held
    if (const char16_t accent = AccentOf(event)) {
        if (down) waitingAccent = accent;
        return;
    }
    const int key = KeyOf(event);
    const unsigned modifiers = ModifiersOf(event.modifiers());
    // What Ctrl makes of a key is the windows' matter; with Alt it stands for AltGr.
    const bool control = (modifiers & kControl) && !(modifiers & kAlt);
    const QString text = event.text();
    const bool types = !control && !text.isEmpty() && text.front().isPrint();
    if (key == kUnnamed && !types) return;
    if (down && key == 'V' && modifiers == kControl) TakeClipboard();
    InputKey(key, down, modifiers, types ? (down ? Compose(text) : text).toStdU16String() : std::u16string());
}
