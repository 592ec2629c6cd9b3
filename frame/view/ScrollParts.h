#pragma once

// A scroll bar as the view draws it: a window of its own, or the one beside rows.

#include <QPainter>
#include <QRect>
#include <QStyle>
#include <optional>

struct ScrollParts {
    QRect place;  // empty: there is none
    bool vertical = true;
    bool enabled = true;
    int first = 0, last = 0, page = 1, position = 0;

    void Paint(QPainter& painter) const;
    QStyle::SubControl Under(QPoint point) const;
    QRect Thumb() const;
    // Where the bar is when its thumb starts at this point.
    int PositionAt(QPoint thumb) const;
};
