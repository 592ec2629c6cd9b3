// Combo boxes, list boxes and trees.

#include <QApplication>
#include <QStyleOptionComboBox>

#include "frame/view/Looks.h"
#include "frame/view/Paint.h"
#include "platform/window/controls/list_box.h"

namespace {

enum class Mark { None, Selected, Weak };  // weak: the keyboard is elsewhere

// The mark fills all of `place`, while the text starts 2 pixels further in. Mnemonics are not
// interpreted, so an ampersand in an item is shown as it is.
void PaintText(QPainter& painter, const QRect& place, const QString& text, Mark mark, bool enabled) {
    const QPalette palette = QApplication::palette();
    if (mark != Mark::None)
        painter.fillRect(place, mark == Mark::Selected ? palette.highlight() : palette.button());
    // A selected row keeps the highlight's text colour even in a disabled control. A weak mark
    // changes the ground only.
    painter.setPen(mark == Mark::Selected ? palette.highlightedText().color()
                   : enabled              ? QColor(Qt::black)
                                          : DisabledText());
    painter.drawText(place.adjusted(2, 0, 0, 0), Qt::AlignVCenter | Qt::TextSingleLine, text);
}

// `marked` is asked with a row index for each row drawn, so one loop serves a list with a single
// marked row and one where several items are selected. The rows must have been counted from these
// same items, since the index goes straight into the vector.
void PaintItems(QPainter& painter, const Rows& rows, const std::vector<ListItem>& items, bool enabled,
                auto marked) {
    // Page() counts whole rows; one more is drawn for the part of a row left at the bottom. In an
    // area 100 high with rows of 17, five rows take 85 pixels and the sixth shows its upper 15.
    for (int row = rows.top; row < std::min(rows.count, rows.top + rows.Page() + 1); ++row)
        PaintText(painter, rows.At(row), TextOf(items[static_cast<std::size_t>(row)].text),
                  marked(row) ? Mark::Selected : Mark::None, enabled);
    rows.Bar().Paint(painter);
}

}  // namespace

// --- Combo boxes and lists -------------------------------------------------------------------------------

void PaintComboBox(QPainter& painter, const SceneWindow& one) {
    const auto& box = static_cast<const ComboBox&>(*one.window);
    QStyleOptionComboBox option;
    option.palette = QApplication::palette();
    option.rect = one.Client();
    option.subControls = QStyle::SC_All;
    if (box.Enabled()) option.state |= QStyle::State_Enabled;
    // The arrow is named as the active part, so that it is the one drawn pressed while the list is
    // open.
    if (box.Open()) {
        option.state |= QStyle::State_Sunken;
        option.activeSubControls = QStyle::SC_ComboBoxArrow;
    }
    Style().drawComplexControl(QStyle::CC_ComboBox, &option, &painter);
    const QRect text = Style().subControlRect(QStyle::CC_ComboBox, &option, QStyle::SC_ComboBoxEditField);
    // Laid over the style's own field, so it must follow the frame; its place comes from the same
    // option.
    painter.fillRect(text, box.Enabled() ? QColor(Qt::white) : Ground());
    if (box.Editable()) return;  // its edit field stands there

    // While the list is open the marking is shown there, and the box itself drops its highlight
    // and focus frame.
    const bool focused = GetFocus() == box.Handle() && !box.Open();
    PaintText(painter, text, TextOf(box.Text()), focused ? Mark::Selected : Mark::None, box.Enabled());
    if (focused) DrawFocus(painter, text);
}

// Call this only when a list is open: `list.box` is used unchecked, and OpenListOf leaves it null
// when there is none.
void PaintOpenList(QPainter& painter, const OpenList& list) {
    painter.fillRect(list.area, Qt::white);
    painter.setPen(Qt::black);
    // With a 1 pixel pen, drawRect covers one pixel more than the given width and height, hence
    // the -1: 100 pixels need a rectangle of 99.
    painter.drawRect(list.area.adjusted(0, 0, -1, -1));
    // Keeps the partly visible last row off the border just drawn, without widening a clip that is
    // already set.
    painter.setClipRect(list.area.adjusted(1, 1, -1, -1), Qt::IntersectClip);
    PaintItems(painter, list.rows, list.box->Items(), true,
               [&](int row) { return row == list.box->Marked(); });
}

void PaintListBox(QPainter& painter, const SceneWindow& one) {
    const auto& list = static_cast<const ListBox&>(*one.window);
    painter.fillRect(one.Client(), list.Enabled() ? QColor(Qt::white) : Ground());
    // Each item carries its own selected flag, which is why more than one row can be highlighted.
    PaintItems(painter, RowsOf(one), list.Items(), list.Enabled(),
               [&](int row) { return list.Items()[static_cast<std::size_t>(row)].selected; });
    if (GetFocus() == list.Handle()) DrawFocus(painter, one.Client());
}

// --- Trees -----------------------------------------------------------------------------------------------

namespace {

// Dotted: every other pixel of the picture, so that neighbouring rows meet.
void DrawDots(QPainter& painter, QPoint from, QPoint to) {
    // Both ends are included, and nothing is drawn if `to` lies left of or above `from`. Callers
    // pass points in rising order.
    for (int y = from.y(); y <= to.y(); ++y)
        for (int x = from.x(); x <= to.x(); ++x)
            if ((x + y) % 2 == 0) painter.drawPoint(x, y);
}

// Compares addresses, not contents. The item must have a parent, so this must not be asked of the
// root.
bool IsLast(const TreeItem& item) {
    return item.parent->children.back().get() == &item;
}

void PaintBranch(QPainter& painter, const Tree& tree, const TreeItem& item, const TreeRow& row) {
    painter.setPen(QColor(150, 150, 150));
    const QPoint middle = row.cell.center();
    // Only the very first top-level item has nothing above it to join. A first child further down
    // still draws its line up towards its parent.
    const bool first = item.parent == &tree.Root() && item.parent->children.front().get() == &item;
    DrawDots(painter, middle, {row.cell.right(), middle.y()});
    DrawDots(painter, first ? middle : QPoint(middle.x(), row.cell.top()),
             IsLast(item) ? middle : QPoint(middle.x(), row.cell.bottom()));
    int x = middle.x();
    // Each step goes one level up and one cell to the left: from x 39 with cells of 16 to 23, then
    // 7. An ancestor with later siblings needs its line carried through this row, otherwise it
    // would break off between them.
    for (const TreeItem* parent = item.parent; parent != &tree.Root(); parent = parent->parent) {
        x -= row.cell.width();
        if (!IsLast(*parent)) DrawDots(painter, {x, row.cell.top()}, {x, row.cell.bottom()});
    }
}

// The place from TreeRowOf is 9 pixels square, so there is a true middle pixel: both strokes are 5
// long and cross at the fifth.
void PaintPlusMinus(QPainter& painter, const QRect& place, bool expanded) {
    painter.fillRect(place, Qt::white);
    painter.setPen(QColor(120, 120, 120));
    painter.drawRect(place.adjusted(0, 0, -1, -1));
    painter.setPen(Qt::black);
    const QPoint middle = place.center();
    painter.drawLine(place.left() + 2, middle.y(), place.right() - 2, middle.y());
    if (!expanded) painter.drawLine(middle.x(), place.top() + 2, middle.x(), place.bottom() - 2);
}

}  // namespace

void PaintTree(QPainter& painter, const SceneWindow& one) {
    const auto& tree = static_cast<const Tree&>(*one.window);
    painter.fillRect(one.Client(), tree.Enabled() ? QColor(Qt::white) : Ground());
    const bool focused = GetFocus() == tree.Handle();
    const Rows rows = RowsOf(one);
    // RowsOf counts this same list, so a row number is also an index into it.
    const auto items = tree.Rows();
    for (int row = rows.top; row < std::min(rows.count, rows.top + rows.Page() + 1); ++row) {
        const TreeItem& item = *items[static_cast<std::size_t>(row)];
        const TreeRow parts = TreeRowOf(tree, item, rows.At(row));
        const bool selected = &item == tree.Selection();
        // Lines first: the plus or minus sits on the middle of the cell and must cover them.
        if (tree.Style() & TVS_HASLINES) PaintBranch(painter, tree, item, parts);
        if (!parts.button.isEmpty()) PaintPlusMinus(painter, parts.button, item.expanded);
        if (!parts.image.isEmpty())
            painter.drawImage(parts.image.topLeft(),
                              PictureFor(tree.Images(), selected ? item.selectedImage : item.image));
        // TreeRowOf measures the text with this same font; another one would no longer fit the
        // width of `parts.text`.
        painter.setFont(Letters(11, item.bold));
        PaintText(painter, parts.text, TextOf(item.text),
                  !selected ? Mark::None
                  : focused ? Mark::Selected
                            : Mark::Weak,
                  tree.Enabled());
        if (selected && focused) DrawFocus(painter, parts.text);
    }
    // The last item drawn may have been bold; what is painted next should not inherit that.
    painter.setFont(Letters());
    rows.Bar().Paint(painter);
}
