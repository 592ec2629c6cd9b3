/*
 * Draws a scroll bar and answers where its parts are, by describing it to the Qt style. Each
 * method builds a fresh option from the plain fields, so nothing is kept between calls; points are
 * moved to the origin on the way in and rectangles back on the way out.
 */
#include "frame/view/ScrollParts.h"

#include <QApplication>
#include <QStyleOptionSlider>

#include "frame/view/Looks.h"

namespace {

// Styles know bars at the origin only.
QStyleOptionSlider OptionOf(const ScrollParts& bar) {
    QStyleOptionSlider option;
    option.palette = QApplication::palette();
    if (bar.enabled) option.state |= QStyle::State_Enabled;
    if (!bar.vertical) option.state |= QStyle::State_Horizontal;
    option.orientation = bar.vertical ? Qt::Vertical : Qt::Horizontal;
    option.rect = {QPoint(), bar.place.size()};
    option.minimum = bar.first;
    option.maximum = bar.last;
    // The style sizes the thumb from this, so a page of 0 is raised to 1.
    option.pageStep = std::max(bar.page, 1);
    option.sliderPosition = option.sliderValue = bar.position;
    return option;
}

QRect PartOf(const QStyleOptionSlider& option, QStyle::SubControl part) {
    return Style().subControlRect(QStyle::CC_ScrollBar, &option, part);
}

}  // namespace

void ScrollParts::Paint(QPainter& painter) const {
    if (place.isEmpty()) return;
    const QStyleOptionSlider option = OptionOf(*this);
    // Undone below, as the caller goes on using the painter.
    painter.translate(place.topLeft());
    Style().drawComplexControl(QStyle::CC_ScrollBar, &option, &painter);
    painter.translate(-place.topLeft());
}

QStyle::SubControl ScrollParts::Under(QPoint point) const {
    const QStyleOptionSlider option = OptionOf(*this);
    return Style().hitTestComplexControl(QStyle::CC_ScrollBar, &option, point - place.topLeft());
}

QRect ScrollParts::Thumb() const {
    return PartOf(OptionOf(*this), QStyle::SC_ScrollBarSlider).translated(place.topLeft());
}

int ScrollParts::PositionAt(QPoint thumb) const {
    const QRect groove = PartOf(OptionOf(*this), QStyle::SC_ScrollBarGroove);
    const QPoint way = thumb - place.topLeft() - groove.topLeft();
    // The thumb's start can only travel the groove less its own length: a groove of 100 with a
    // thumb of 20 maps 0 to 80 onto `first` to `last`, so 40 gives the middle.
    return vertical
               ? QStyle::sliderValueFromPosition(first, last, way.y(), groove.height() - Thumb().height())
               : QStyle::sliderValueFromPosition(first, last, way.x(), groove.width() - Thumb().width());
}
