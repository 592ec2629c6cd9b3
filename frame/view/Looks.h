#pragma once

// Fonts, colours and edges that all controls share.

#include <QFont>
#include <QImage>
#include <QPainter>
#include <QStyle>

#include "platform/window/drawing.h"
#include "platform/window/model.h"

// Letters of 11 pixels fit the dialogs.
QFont Letters(int height = 11, bool bold = false);

// A picture of windows with this size, in which each of their pixels is `scale` wide.
QSize PictureSize(const QSize& size, double scale);
QImage EmptyPicture(const QSize& size, double scale);
// While it exists, letters have the widths that fit such a picture: fonts adapt theirs to whole pixels, which
// is right at 1 only.
class LettersAt {
public:
    explicit LettersAt(double scale);
    ~LettersAt();
    LettersAt(const LettersAt&) = delete;
    LettersAt& operator=(const LettersAt&) = delete;

private:
    const bool m_before;
};

int LineHeight();
QStyle& Style();

QColor Ground();  // of dialogs and buttons
QColor DisabledText();
QColor ColourOf(COLORREF colour);
QString TextOf(const std::u16string& text);
QRect RectOf(const RECT& rect);
QImage PictureFor(HGDIOBJ object, int index = 0);

// Font and palette of the program.
void SetLooks();

// One line or wrapped, as `flags` of Qt tell. "&" underlines the next letter with Qt::TextShowMnemonic.
void DrawText(QPainter& painter, const QRect& place, int flags, const QString& text, bool enabled = true);
void DrawFocus(QPainter& painter, const QRect& place);
