#pragma once

// What scrolls inside a control: rows of a tree, a list, a long text, and the text of an edit. The model
// knows nothing of it. Drawing and hit tests both ask here.

#include <QTextLayout>

#include "frame/view/Scene.h"
#include "frame/view/ScrollParts.h"
#include "platform/window/controls/combo_box.h"
#include "platform/window/controls/edit.h"
#include "platform/window/controls/tree.h"

struct Rows {
    QRect area;      // room of the rows
    QRect bar;       // the scroll bar beside them; empty when all rows fit
    int height = 1;  // of one row
    int count = 0;
    int top = 0;  // the first one that is shown

    int Page() const { return std::max(area.height() / height, 1); }
    QRect At(int row) const;
    int Under(QPoint point) const;  // -1 for none
    ScrollParts Bar() const;
};

// Trees, list boxes and rich edits; no rows for others. What a person does last decides: a new selection is
// scrolled into view once, then the wheel may leave it.
Rows RowsOf(const SceneWindow& control);
void ScrollRows(HWND control, int top);

// The open list of a combo box stands above all other windows, under its box or over it.
struct OpenList {
    std::shared_ptr<ComboBox> box;  // null: none is open
    QRect area;
    Rows rows;
};
OpenList OpenListOf(const Scene& scene);

// A scroll bar that is a window.
ScrollParts BarOf(const SceneWindow& bar);

// The lines of a rich edit, as they are wrapped at this width.
std::vector<QString> WrappedLines(const RichEdit& edit, int width);

// Where the parts of a tree's row are.
struct TreeRow {
    QRect cell;    // of its line; those of its parents stand one width further left each
    QRect button;  // plus or minus; empty without
    QRect image;
    QRect text;
};
TreeRow TreeRowOf(const Tree& tree, const TreeItem& item, const QRect& row);

// The text of an edit, scrolled so that its caret can be seen.
struct EditLine {
    explicit EditLine(const SceneWindow& edit);
    int CaretAt(int x) const;
    QRect Caret(std::size_t position) const;

    QRect area;
    QTextLayout layout;
    QPoint start;  // of the text
};
