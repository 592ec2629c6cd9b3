/*
 * Carries text between the windows' clipboard and the desktop's, and uses the clipboard's sequence
 * number to tell whether a window has copied something since the last exchange.
 */
#include "frame/view/Clipboard.h"

#include <QClipboard>
#include <QGuiApplication>
#include <QMimeData>
#include <utility>

#include "frame/view/Looks.h"
#include "platform/window/input.h"

namespace {

DWORD exchanged = 0;  // the number of the text that both sides know

}  // namespace

void GiveClipboard() {
    const DWORD number = GetClipboardSequenceNumber();
    if (std::exchange(exchanged, number) != number)
        QGuiApplication::clipboard()->setText(TextOf(ClipboardText()));
}

void TakeClipboard() {
    // First, so that a window's newer copy is not overwritten by older desktop text.
    GiveClipboard();
    const QMimeData* data = QGuiApplication::clipboard()->mimeData();
    SetClipboardText(data && data->hasText() ? data->text().toStdU16String() : std::u16string());
    // Read after the text is set; otherwise the next GiveClipboard would send the desktop its own
    // text back.
    exchanged = GetClipboardSequenceNumber();
}
