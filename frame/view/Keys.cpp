#include "frame/view/Keys.h"

#include <QClipboard>
#include <QGuiApplication>
#include <utility>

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

}  // namespace

unsigned ModifiersOf(Qt::KeyboardModifiers modifiers) {
    return (modifiers & Qt::ShiftModifier ? kShift : 0) | (modifiers & Qt::ControlModifier ? kControl : 0) |
           (modifiers & Qt::AltModifier ? kAlt : 0);
}

void SendKey(const QKeyEvent& event) {
    const bool down = event.type() == QEvent::KeyPress;
    if (!down && event.isAutoRepeat()) return;  // it is still held
    const int key = KeyOf(event);
    const unsigned modifiers = ModifiersOf(event.modifiers());
    // What Ctrl makes of a key is the windows' matter; with Alt it stands for AltGr.
    const bool control = (modifiers & kControl) && !(modifiers & kAlt);
    const QString text = event.text();
    const bool types = !control && !text.isEmpty() && text.front().isPrint();
    if (key == kUnnamed && !types) return;
    if (down && key == 'V' && modifiers == kControl)
        SetClipboardText(QGuiApplication::clipboard()->text().toStdU16String());
    InputKey(key, down, modifiers, types ? text.toStdU16String() : std::u16string());
}
