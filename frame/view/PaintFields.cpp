// Buttons and edits.

#include <QApplication>
#include <QStyleOptionButton>
#include <QTabBar>

#include "frame/view/Looks.h"
#include "frame/view/Paint.h"
#include "platform/window/controls/button.h"

namespace {

// The frame starts half a text line below the client's top, so its upper edge runs through the
// middle of the caption: with a line height of 16 it begins 8 pixels down. Without a caption the
// frame is all there is.
void PaintGroup(QPainter& painter, const Button& button, const QRect& client) {
    const QString text = TextOf(button.Text());
    QStyleOptionFrame option;
    option.palette = QApplication::palette();
    option.rect = client.adjusted(0, LineHeight() / 2, 0, 0);
    option.state = QStyle::State_Sunken;
    option.lineWidth = 1;
    Style().drawPrimitive(QStyle::PE_FrameGroupBox, &option, &painter);
    if (text.isEmpty()) return;
    // Measured with the same flags that DrawText gets below, so the patch fits what is drawn. The
    // mnemonic flag matters here: without it the ampersand would count as a visible letter.
    QRect title = painter.fontMetrics().boundingRect(client.adjusted(9, 0, -9, 0),
                                                     Qt::AlignLeft | Qt::TextShowMnemonic, text);
    // Wipes the frame's edge behind the caption, with 2 pixels to spare on each side. It has to
    // come after the frame and before the text.
    painter.fillRect(title.adjusted(-2, 0, 2, 0), Ground());
    DrawText(painter, title, Qt::AlignLeft | Qt::TextShowMnemonic, text, button.Enabled());
}

// Changes the caller's option in place: for a default button the rectangle shrinks by the black
// border, and the panel, the text and the focus frame all follow the smaller one.
void PaintPushButton(QPainter& painter, const Button& button, QStyleOptionButton& option, bool focused) {
    if (button.Type() == BS_DEFPUSHBUTTON) {
        painter.fillRect(option.rect, Qt::black);
        option.rect.adjust(1, 1, -1, -1);
    }
    option.state |= button.Pressed() ? QStyle::State_Sunken : QStyle::State_Raised;
    Style().drawPrimitive(QStyle::PE_PanelButtonCommand, &option, &painter);
    // Used as an offset: 0 leaves the text centred, 1 moves it a pixel right and down with the
    // sunken panel.
    const int shift = button.Pressed();
    DrawText(painter, option.rect.translated(shift, shift), Qt::AlignCenter | Qt::TextShowMnemonic,
             TextOf(button.Text()), button.Enabled());
    if (focused) DrawFocus(painter, option.rect.adjusted(3, 3, -3, -3));
}

void PaintRadioMark(QPainter& painter, const Button& button, const QRect& place) {
    const QColor colour = button.Enabled() ? QColor(Qt::black) : DisabledText();
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(QColor(110, 110, 110));
    painter.setBrush(button.Enabled() && !button.Pressed() ? QColor(Qt::white) : Ground());
    // Half a pixel inwards puts the centre of the 1 pixel pen on pixel centres. A mark of 13
    // pixels gets a ring from 0.5 to 12.5, which stays inside its square; the dot below spans 4 to
    // 9, so it is 5 wide.
    painter.drawEllipse(QRectF(place).adjusted(0.5, 0.5, -0.5, -0.5));
    if (button.Checked()) {
        painter.setPen(Qt::NoPen);
        painter.setBrush(colour);
        painter.drawEllipse(QRectF(place).adjusted(4, 4, -4, -4));
    }
    // The painter is shared with what is drawn next, so smoothing must not stay on.
    painter.setRenderHint(QPainter::Antialiasing, false);
}

// On entry the option covers the whole client. It is narrowed to the 13 pixel mark, so the text
// and the focus frame work from the copy in `all`.
void PaintMark(QPainter& painter, const Button& button, QStyleOptionButton& option, bool focused) {
    constexpr int kSize = 13;
    const QRect all = option.rect;
    // Centres the mark vertically: in a client 20 high it starts (20 - 13) / 2 = 3 pixels down.
    option.rect = {all.left(), all.top() + (all.height() - kSize) / 2, kSize, kSize};
    option.state |= button.Checked() ? QStyle::State_On : QStyle::State_Off;
    if (button.Pressed()) option.state |= QStyle::State_Sunken;
    if (button.Type() == BS_AUTORADIOBUTTON)
        PaintRadioMark(painter, button, option.rect);
    else
        Style().drawPrimitive(QStyle::PE_IndicatorCheckBox, &option, &painter);
    constexpr int kFlags = Qt::AlignLeft | Qt::AlignVCenter | Qt::TextShowMnemonic;
    const QRect place = all.adjusted(kSize + 4, 0, 0, 0);
    const QString text = TextOf(button.Text());
    DrawText(painter, place, kFlags, text, button.Enabled());
    // Cutting with `place` keeps the focus frame inside the button when the text is wider than its
    // room.
    if (focused)
        DrawFocus(painter,
                  painter.fontMetrics().boundingRect(place, kFlags, text).adjusted(-2, 0, 2, 1) & place);
}

void PaintTab(QPainter& painter, const Button& button, const QRect& place, bool focused) {
    QStyleOptionTab option;
    option.palette = QApplication::palette();
    // A tab that is not checked starts 2 pixels lower, so the checked one stands out above its
    // neighbours. The text is placed from this rectangle and moves along.
    option.rect = place.adjusted(0, button.Checked() ? 0 : 2, 0, 0);
    option.shape = QTabBar::RoundedNorth;
    option.state = QStyle::State_Enabled;
    if (button.Checked()) option.state |= QStyle::State_Selected;
    Style().drawControl(QStyle::CE_TabBarTabShape, &option, &painter);
    const QRect text = option.rect.adjusted(8, 2, -8, 0);
    // The flag keeps the ampersand out of the measured width, as DrawText does not show it either.
    const QString shown = painter.fontMetrics().elidedText(TextOf(button.Text()), Qt::ElideRight,
                                                           text.width(), Qt::TextShowMnemonic);
    DrawText(painter, text, Qt::AlignVCenter | Qt::TextShowMnemonic, shown, button.Enabled());
    if (focused) DrawFocus(painter, text.adjusted(-3, 1, 3, -2));
}

}  // namespace

void PaintButton(QPainter& painter, const SceneWindow& one) {
    const auto& button = static_cast<const Button&>(*one.window);
    const QRect client = one.Client();
    // Tested before the style bits, so a group box stays a frame even with BS_PUSHLIKE set. The
    // cast above needs a window that really is a button.
    if (button.Type() == BS_GROUPBOX) return PaintGroup(painter, button, client);

    const bool focused = GetFocus() == button.Handle();
    if (button.Style() & BS_PUSHLIKE) return PaintTab(painter, button, client, focused);
    QStyleOptionButton option;
    option.palette = QApplication::palette();
    option.rect = client;
    // Styles read both: the state picks the look, the colour group picks the palette's colours.
    if (button.Enabled())
        option.state |= QStyle::State_Enabled;
    else
        option.palette.setCurrentColorGroup(QPalette::Disabled);
    const bool mark = button.Type() == BS_CHECKBOX || button.Type() == BS_AUTOCHECKBOX ||
                      button.Type() == BS_AUTORADIOBUTTON;
    (mark ? PaintMark : PaintPushButton)(painter, button, option, focused);
}

// --- Edits -----------------------------------------------------------------------------------------------

void PaintEdit(QPainter& painter, const SceneWindow& one) {
    const auto& edit = static_cast<const Edit&>(*one.window);
    // White means that text can be typed here; a read-only edit gets the ground of a disabled one
    // but keeps black text.
    painter.fillRect(one.Client(), edit.Enabled() && !edit.ReadOnly() ? QColor(Qt::white) : Ground());

    // Building the line also scrolls it: the constructor updates the remembered offset so that the
    // caret is in view.
    const EditLine line(one);
    QList<QTextLayout::FormatRange> selection;
    if (edit.Anchor() != edit.Caret() && GetFocus() == edit.Handle()) {
        QTextCharFormat format;
        format.setBackground(QApplication::palette().highlight());
        format.setForeground(QApplication::palette().highlightedText());
        // The caret may stand before the anchor. Anchor 5 and caret 2 give a start of 2 and a
        // length of 3.
        const auto [from, to] = std::minmax({edit.Anchor(), edit.Caret()});
        selection.push_back({static_cast<int>(from), static_cast<int>(to - from), format});
    }
    // Colours the text outside the selection; inside it the format's foreground wins.
    painter.setPen(edit.Enabled() ? QColor(Qt::black) : DisabledText());
    line.layout.draw(&painter, line.start, selection);
}

void PaintRichEdit(QPainter& painter, const SceneWindow& one) {
    const auto& edit = static_cast<const RichEdit&>(*one.window);
    painter.fillRect(one.Client(), ColourOf(edit.Background()));
    const Rows rows = RowsOf(one);
    const std::vector<QString> lines = WrappedLines(edit, rows.area.width());
    for (int row = rows.top; row < std::min(rows.count, rows.top + rows.Page()); ++row)
        DrawText(painter, rows.At(row), Qt::TextSingleLine, lines[static_cast<std::size_t>(row)],
                 edit.Enabled());
    rows.Bar().Paint(painter);
}
