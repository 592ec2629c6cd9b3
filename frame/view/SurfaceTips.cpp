// What a surface tells about the control under the mouse.

#include <QFontMetrics>
#include <QToolTip>

#include "frame/view/Looks.h"
#include "frame/view/Surface.h"
#include "platform/window/controls.h"

namespace {

// The title of a tree's row that does not fit.
QString CutTitle(const SceneWindow& control, QPoint point) {
    // ShowTip calls this for trees only, which the cast relies on.
    const auto& tree = static_cast<const Tree&>(*control.window);
    const Rows rows = RowsOf(control);
    const int row = rows.Under(point);
    if (row < 0) return {};
    const TreeItem& item = *tree.Rows()[static_cast<std::size_t>(row)];
    // Compares the right end of the title with that of the rows' area; an empty result means that
    // it fits.
    return TreeRowOf(tree, item, rows.At(row)).text.right() > rows.area.right() ? TextOf(item.text)
                                                                                : QString();
}

}  // namespace

void Surface::ShowTip(QPoint point, QPoint onScreen) {
    constexpr int kWidest = 300;
    const Scene scene = Now();
    for (auto one = scene.windows.rbegin(); one != scene.windows.rend(); ++one) {
        if (!one->clip.contains(point)) continue;
        // A tip of its own goes before a cut title. A window with neither lets the next one under
        // the point speak.
        QString text = TextOf(TipOf(one->window->Handle()));
        if (text.isEmpty() && one->window->Kind() == WindowKind::Tree) text = CutTitle(*one, point);
        if (text.isEmpty()) continue;
        const int width = QFontMetrics(Letters()).size(0, text).width();
        // Escaped before the line breaks are put in; the other way round the breaks would be shown
        // as text.
        const QString shown = text.toHtmlEscaped().replace('\n', "<br>");
        // Up to 300 pixels the lines stay as they are; wider text wraps in a table of that width.
        // Qt hides the tip when the mouse leaves the clip.
        return QToolTip::showText(onScreen,
                                  width <= kWidest
                                      ? "<p style='white-space:pre'>" + shown
                                      : QString("<table width=%1><tr><td>%2</table>").arg(kWidest).arg(shown),
                                  this, one->clip);
    }
    QToolTip::hideText();
}
