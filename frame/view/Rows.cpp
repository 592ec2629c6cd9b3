/*
 * Works out which rows of a control are shown and where, and remembers how far each control is
 * scrolled. RowsOf and OpenListOf count the rows and pass them to Arrange, which makes room for a
 * bar, settles the first visible row and returns it all as Rows; At and Under then convert between
 * row numbers and points. EditLine does the same sideways for a single line of text. The offsets
 * live in one table keyed by window handle, so asking for a layout may also change what is
 * remembered, and drawing and hit tests see the same state.
 */
#include "frame/view/Rows.h"

#include <QApplication>
#include <QFontMetrics>
#include <unordered_map>

#include "frame/view/Looks.h"
#include "platform/window/controls/list_box.h"
#include "platform/window/controls/scroll_bar.h"

namespace {

// Also the width of one step of indentation, see TreeRowOf.
constexpr int kTreeRow = 16;
constexpr int kMargin = 2;

struct Scrolled {
    int top = 0;
    int left = 0;
    std::intptr_t followed = -1;  // what was scrolled into view
};

// Creates an entry at the first request. The clearing comes before the lookup, so it cannot remove
// the entry being returned; it drops only handles that are no longer windows, so the table can
// stay above 200.
Scrolled& ScrolledOf(HWND control) {
    static std::unordered_map<HWND, Scrolled> all;
    if (all.size() > 200) std::erase_if(all, [](const auto& one) { return !IsWindow(one.first); });
    return all[control];
}

// `selected` is a row, or -1; `followed` tells one selection from another.
Rows Arrange(HWND control, const QRect& area, int height, int count, int selected, std::intptr_t followed) {
    Rows rows{.area = area, .height = height, .count = count};
    // Ten rows of 16 need 160 pixels; in an area 100 high they get a bar. If the area is 200 wide
    // and the bar 16, the rows keep 184.
    if (count * height > area.height()) {
        const int width = Style().pixelMetric(QStyle::PM_ScrollBarExtent);
        rows.bar = area.adjusted(area.width() - width, 0, 0, 0);
        rows.area.setRight(rows.bar.left() - 1);
    }
    Scrolled& scrolled = ScrolledOf(control);
    // Moves only as far as needed, and only when the selection is a new one. With row 12 selected
    // and a page of 5, the top must lie in 8 to 12: coming from 0 it becomes 8, from 20 it becomes
    // 12.
    if (followed != scrolled.followed && selected >= 0)
        scrolled.top = std::clamp(scrolled.top, selected - rows.Page() + 1, selected);
    scrolled.followed = followed;
    // Applies on every call, as rows may have gone, the area may have grown, or ScrollRows may
    // have stored a top out of range. Twenty rows with a page of 5 allow 0 to 15; fewer rows than
    // a page allow only 0.
    scrolled.top = std::clamp(scrolled.top, 0, std::max(count - rows.Page(), 0));
    rows.top = scrolled.top;
    return rows;
}

}  // namespace

// --- Rows ------------------------------------------------------------------------------------------------

QRect Rows::At(int row) const {
    return {area.left(), area.top() + (row - top) * height, area.width(), height};
}

int Rows::Under(QPoint point) const {
    // Has to come first: division rounds towards zero, so a point just above the area would
    // otherwise count as the top row.
    if (!area.contains(point)) return -1;
    const int row = top + (point.y() - area.top()) / height;
    return row < count ? row : -1;
}

ScrollParts Rows::Bar() const {
    // `last` is the highest row that may stand at the top, not the last row. It can be negative
    // when all rows fit, but then the place is empty and nothing is painted.
    return {.place = bar, .last = count - Page(), .page = Page(), .position = top};
}

ScrollParts BarOf(const SceneWindow& window) {
    const auto& bar = static_cast<const ScrollBar&>(*window.window);
    const SCROLLINFO& info = bar.Info();
    return {.place = window.Client(),
            .vertical = bar.Vertical(),
            .enabled = bar.Enabled(),
            .first = info.nMin,
            .last = bar.Last(),
            .page = static_cast<int>(info.nPage),
            .position = info.nPos};
}

Rows RowsOf(const SceneWindow& control) {
    const HWND handle = control.window->Handle();
    switch (control.window->Kind()) {
        case WindowKind::Tree: {
            const auto& tree = static_cast<const Tree&>(*control.window);
            const auto items = tree.Rows();
            // A selection that is not among the rows gives -1, and Arrange then leaves the
            // position alone. The item's address tells selections apart, so opening a branch
            // above, which moves the row from 4 to 9, say, does not count as a new selection.
            const auto selected = std::find(items.begin(), items.end(), tree.Selection());
            const int row = selected == items.end() ? -1 : static_cast<int>(selected - items.begin());
            return Arrange(handle, control.Client(), kTreeRow, static_cast<int>(items.size()), row,
                           reinterpret_cast<std::intptr_t>(tree.Selection()));
        }
        case WindowKind::ListBox: {
            const auto& list = static_cast<const ListBox&>(*control.window);
            // With multiple selection there is no single row to follow.
            const int selected = list.Multiple() ? -1 : list.Selection();
            return Arrange(handle, control.Client(), LineHeight() + 1, static_cast<int>(list.Items().size()),
                           selected, selected);
        }
        case WindowKind::RichEdit: {
            const auto& edit = static_cast<const RichEdit&>(*control.window);
            const QRect client = control.Client().adjusted(kMargin, 1, 0, -1);
            const auto lines = [&](int width) { return static_cast<int>(WrappedLines(edit, width).size()); };
            int count = lines(client.width() - kMargin);
            if (count * LineHeight() > client.height())
                count = lines(client.width() - kMargin - Style().pixelMetric(QStyle::PM_ScrollBarExtent));
            return Arrange(handle, client, LineHeight(), count, -1, -1);
        }
        default:
            // An empty area and no rows, so Under answers -1 for every point.
            return {};
    }
}

void ScrollRows(HWND control, int top) {
    // Stored unchecked; the next Arrange limits it. `followed` stays as it is, so the selection
    // does not pull the rows back.
    ScrolledOf(control).top = top;
}

// --- The open list ---------------------------------------------------------------------------------------

OpenList OpenListOf(const Scene& scene) {
    for (const SceneWindow& one : scene.windows) {
        if (one.window->Kind() != WindowKind::ComboBox) continue;
        const auto box = std::static_pointer_cast<ComboBox>(one.window);
        if (!box->Open()) {
            // -2 is neither a row nor -1, so the next opening differs from any marked row and
            // scrolls to it.
            ScrolledOf(box->Handle()).followed = -2;  // look for the selection again
            continue;
        }
        const QRect& room = scene.area;
        const int row = LineHeight() + 1;
        const int count = static_cast<int>(box->Items().size());
        constexpr int kFrame = 2, kFewest = 5;
        // ListHeight() includes the box itself: 200 with a box of 20 and rows of 17 leaves (200 -
        // 20 - 2) / 17 = 10 rows.
        const int fitting = (box->ListHeight() - one.area.height() - kFrame) / row;
        // An empty list still gets one row of room, and a small list height still allows five.
        // With 10 fitting, 30 items want 10 rows and 3 items want 3.
        const int wanted = std::clamp(count, 1, std::max(fitting, kFewest));
        const int below = (room.bottom() - one.area.bottom() - kFrame) / row;
        const int above = (one.area.top() - room.top() - kFrame) / row;
        // Under the box if it fits there, else on the roomier side, with ties going under. Wanting
        // 10 with 4 below and 12 above goes over the box; with 4 below and 3 above it stays under,
        // cut to 4 rows.
        const bool under = wanted <= below || below >= above;
        const int height = std::min(wanted, under ? below : above) * row + kFrame;
        const QRect area(one.area.left(), under ? one.area.bottom() + 1 : one.area.top() - height,
                         one.area.width(), height);
        return {
            box, area,
            Arrange(box->Handle(), area.adjusted(1, 1, -1, -1), row, count, box->Marked(), box->Marked())};
    }
    return {};
}

// --- Texts -----------------------------------------------------------------------------------------------

std::vector<QString> WrappedLines(const RichEdit& edit, int width) {
    std::vector<QString> lines;
    QString text = TextOf(edit.Text());
    // The pair must go first: replacing single returns before it would turn each "\r\n" into two
    // breaks.
    text.replace("\r\n", "\n").replace('\r', '\n');
    for (const QString& paragraph : text.split('\n')) {
        // An empty paragraph gives exactly one empty row, added here; the loop's condition keeps
        // it from adding another.
        if (paragraph.isEmpty()) lines.emplace_back();
        QTextLayout layout(paragraph, Letters());
        layout.beginLayout();
        for (QTextLine line = layout.createLine(); line.isValid() && !paragraph.isEmpty();
             line = layout.createLine()) {
            // The line has no extent until its width is set, so this must precede reading its
            // start and length. The minimum of 1 covers controls narrower than their margins.
            line.setLineWidth(std::max(width, 1));
            lines.push_back(paragraph.mid(line.textStart(), line.textLength()));
        }
        layout.endLayout();
    }
    return lines;
}

EditLine::EditLine(const SceneWindow& control)
    : area(control.Client().adjusted(kMargin, 0, -kMargin, 0)),
      layout(TextOf(control.window->Text()), Letters()) {
    layout.beginLayout();
    layout.createLine().setLineWidth(1e6);
    layout.endLayout();

    const auto& edit = static_cast<const Edit&>(*control.window);
    int& left = ScrolledOf(edit.Handle()).left;
    const int caret = static_cast<int>(layout.lineAt(0).cursorToX(static_cast<int>(edit.Caret())));
    const int width = static_cast<int>(layout.lineAt(0).naturalTextWidth()) + 1;
    // Keeps the caret's pixel within the area: 100 wide with the caret at 250, `left` must lie in
    // 151 to 250. The inner min keeps the bounds in order when the area has no width.
    left = std::clamp(left, std::min(caret - area.width() + 1, caret), caret);
    // Then no empty room is left after the text: the extra pixel in `width` is for a caret at its
    // end, so 260 pixels of text allow at most 161, and text that fits goes back to 0.
    left = std::clamp(left, 0, std::max(width - area.width(), 0));
    start = {area.left() - left, area.top() + (area.height() - LineHeight()) / 2};
}

// `start` already contains the scrolling, so subtracting it turns a point of the control into one
// of the layout.
int EditLine::CaretAt(int x) const {
    return layout.lineAt(0).xToCursor(x - start.x());
}

QRect EditLine::Caret(std::size_t position) const {
    const int x = static_cast<int>(layout.lineAt(0).cursorToX(static_cast<int>(position)));
    return {start.x() + x, start.y(), 1, LineHeight()};
}

// --- Trees -----------------------------------------------------------------------------------------------

TreeRow TreeRowOf(const Tree& tree, const TreeItem& item, const QRect& row) {
    // Without lines at the root, a top-level item has depth -1: its cell lies one step left of the
    // row, its text begins at the row's edge, and it gets no button.
    int depth = tree.Style() & TVS_LINESATROOT ? 0 : -1;
    for (const TreeItem* parent = item.parent; parent != &tree.Root(); parent = parent->parent) ++depth;
    TreeRow parts;
    parts.cell = {row.left() + depth * kTreeRow, row.top(), kTreeRow, row.height()};
    if (!item.children.empty() && depth >= 0 && (tree.Style() & TVS_HASBUTTONS))
        parts.button = parts.cell.adjusted(4, 4, -3, -3);
    int x = parts.cell.right() + 1;
    if (tree.Images()) {
        parts.image = {x, row.top(), 16, 16};
        x += 18;
    }
    // The 5 extra pixels hold the 2 that PaintText leaves before the text and 3 after it.
    const int width = QFontMetrics(Letters(11, item.bold)).horizontalAdvance(TextOf(item.text));
    parts.text = {x, row.top() + 1, width + 5, row.height() - 1};
    return parts;
}
