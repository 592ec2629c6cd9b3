/*
 * Draws a scene from back to front: the ground, then the windows in the order of the scene, then
 * the open list of a combo box over them all. PaintScene hands each window to PaintWindow, which
 * draws the edge, narrows the clip to the client area and picks the painter for the window's kind.
 * Static controls and plain windows are drawn here, the latter from their recorded drawing items.
 * Painters may change pen, font and clip freely, since PaintScene saves and restores the state
 * around each window.
 */
#include "frame/view/Paint.h"

#include <qdrawutil.h>
#include <QApplication>
#include <QStyleOption>

#include "frame/view/Looks.h"
#include "platform/window/controls/scroll_bar.h"
#include "platform/window/controls/static.h"

namespace {

void PaintEdge(QPainter& painter, const SceneWindow& one) {
    // At most one edge is drawn; the client edge wins when both styles are set.
    if (one.window->ExStyle() & WS_EX_CLIENTEDGE)
        qDrawWinPanel(&painter, one.area, QApplication::palette(), true);
    else if (one.window->ExStyle() & WS_EX_STATICEDGE)
        qDrawShadePanel(&painter, one.area, QApplication::palette(), true, 1);
}

void PaintStatic(QPainter& painter, const SceneWindow& one) {
    const auto& control = static_cast<const Static&>(*one.window);
    const QRect client = one.Client();
    const DWORD type = control.Style() & SS_TYPEMASK;
    if (type == SS_ICON || type == SS_BITMAP) {
        // Without a picture the image is null, has no size, and nothing is drawn.
        const QImage image = PictureFor(control.Image());
        QRect place(client.topLeft(), image.size());
        if (control.Style() & SS_CENTERIMAGE) place.moveCenter(client.center());
        painter.drawImage(place, image);
        return;
    }
    // The values of SS_CENTER and SS_RIGHT; types not tested for below are aligned left.
    constexpr DWORD kCenter = 1, kRight = 2;
    const int across = type == kCenter ? Qt::AlignHCenter : type == kRight ? Qt::AlignRight : Qt::AlignLeft;
    // For text, SS_CENTERIMAGE centres vertically and also turns wrapping off.
    const int along = control.Style() & SS_CENTERIMAGE ? Qt::AlignVCenter : Qt::AlignTop;
    const int lines = type == SS_LEFTNOWORDWRAP || control.Style() & SS_CENTERIMAGE ? 0 : Qt::TextWordWrap;
    DrawText(painter, client, across | along | lines | Qt::TextShowMnemonic, TextOf(control.Text()),
             control.Enabled());
}

void PaintDrawing(QPainter& painter, const SceneWindow& one) {
    const QPoint origin = one.Client().topLeft();
    for (const DrawItem& item : DrawingOf(one.window->Handle())) {
        const QRect place = RectOf(item.place).translated(origin);
        const QColor colour = ColourOf(item.colour);
        switch (item.kind) {
            case DrawItem::Kind::Rectangle:
                painter.fillRect(place, colour);
                break;
            case DrawItem::Kind::Line:
                painter.setPen(colour);
                // Uses the raw points, because `place` has lost a pixel at the right and bottom,
                // which would move the end of the line.
                painter.drawLine(origin + QPoint(item.place.left, item.place.top),
                                 origin + QPoint(item.place.right, item.place.bottom));
                break;
            case DrawItem::Kind::Text: {
                const int align = item.align == TextPlace::Left    ? Qt::AlignLeft
                                  : item.align == TextPlace::Right ? Qt::AlignRight
                                                                   : Qt::AlignHCenter;
                painter.setFont(Letters(item.height, item.bold));
                painter.setPen(colour);
                painter.drawText(place, align | Qt::AlignVCenter | Qt::TextSingleLine, TextOf(item.text));
                painter.setFont(Letters());
                break;
            }
        }
    }
}

void PaintWindow(QPainter& painter, const SceneWindow& one, const QRegion& part) {
    // A window that the part to be drawn does not touch is skipped before any painter runs.
    const QRegion clip = part & one.clip;
    if (clip.isEmpty()) return;
    // The edge lies outside the client area, so it must be drawn before the clip shrinks to that.
    if (one.window->Edge()) {
        painter.setClipRegion(clip);
        PaintEdge(painter, one);
    }
    // Keeps text that is too long for its control off the edge and the neighbours.
    painter.setClipRegion(clip & one.Client());
    switch (one.window->Kind()) {
        case WindowKind::Dialog:
            return painter.fillRect(one.Client(), Ground());
        case WindowKind::Static:
            return PaintStatic(painter, one);
        case WindowKind::Edit:
            return PaintEdit(painter, one);
        case WindowKind::RichEdit:
            return PaintRichEdit(painter, one);
        case WindowKind::ComboBox:
            return PaintComboBox(painter, one);
        case WindowKind::ListBox:
            return PaintListBox(painter, one);
        case WindowKind::Button:
            return PaintButton(painter, one);
        case WindowKind::ScrollBar:
            return BarOf(one).Paint(painter);
        case WindowKind::Tree:
            return PaintTree(painter, one);
        case WindowKind::Plain:
            return PaintDrawing(painter, one);
        case WindowKind::Tooltip:
            return;
    }
}

}  // namespace

void PaintScene(QPainter& painter, const Scene& scene, const QRegion& part) {
    painter.setFont(Letters());
    painter.setClipRegion(part);
    painter.fillRect(scene.area, Ground());
    for (const SceneWindow& one : scene.windows) {
        painter.save();  // styles leave their pens and brushes behind
        PaintWindow(painter, one, part);
        painter.restore();
    }
    painter.setClipRegion(part);
    // Comes last because the list may cover windows that are later in the scene than its box.
    if (const OpenList list = OpenListOf(scene); list.box) PaintOpenList(painter, list);
}
