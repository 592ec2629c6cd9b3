/*
 * Translates sizes, colours, rectangles, strings and pictures of the windows into those of Qt, and
 * sets the style, font and palette that controls are drawn with. SetLooks installs these in the
 * application, so a QApplication must exist before it is called. Letters depends on wholePixels,
 * which a LettersAt switches for as long as it lives; text that is measured and drawn under
 * different ones can differ in width.
 */
#include "frame/view/Looks.h"

#include <QApplication>
#include <QFontMetrics>
#include <QStyleFactory>
#include <QStyleOption>
#include <cmath>

namespace {

bool wholePixels = true;

}  // namespace

QSize PictureSize(const QSize& size, double scale) {
    // Rounded up, so that a broken last pixel still has room: 101 at a scale of 1.25 is 126.25 and
    // becomes 127.
    return {static_cast<int>(std::ceil(size.width() * scale)),
            static_cast<int>(std::ceil(size.height() * scale))};
}

QImage EmptyPicture(const QSize& size, double scale) {
    QImage picture(PictureSize(size, scale), QImage::Format_RGB32);
    picture.setDevicePixelRatio(scale);
    return picture;
}

// Remembers the former setting rather than assuming one, so that these objects can be nested; they
// must end in reverse order.
LettersAt::LettersAt(double scale) : m_before(std::exchange(wholePixels, scale == 1)) {}
LettersAt::~LettersAt() {
    wholePixels = m_before;
}

QFont Letters(int height, bool bold) {
    QFont font("Liberation Sans");
    font.setPixelSize(height);
    font.setBold(bold);
    // Pictures must not depend on the kind of screen.
    font.setStyleStrategy(
        static_cast<QFont::StyleStrategy>(QFont::PreferAntialias | QFont::NoSubpixelAntialias));
    font.setHintingPreference(wholePixels ? QFont::PreferFullHinting : QFont::PreferNoHinting);
    return font;
}

int LineHeight() {
    // Measured at the first call and kept, so a later LettersAt does not change it.
    static const int height = QFontMetrics(Letters()).height();
    return height;
}

QStyle& Style() {
    return *QApplication::style();
}

QColor ColourOf(COLORREF colour) {
    // A COLORREF has red in its lowest byte: 0x0000FF is red, not blue.
    return QColor(colour & 0xFF, colour >> 8 & 0xFF, colour >> 16 & 0xFF);
}

QColor Ground() {
    return ColourOf(GetSysColor(COLOR_BTNFACE));
}

QColor DisabledText() {
    return QColor(130, 130, 130);
}

QString TextOf(const std::u16string& text) {
    return QString::fromUtf16(text.data(), static_cast<qsizetype>(text.size()));
}

QRect RectOf(const RECT& rect) {
    // The right and bottom of a RECT lie just outside it, while a QRect made of two points
    // includes both. From 10 to 20 gives 10 to 19, a width of 10.
    return QRect(QPoint(rect.left, rect.top), QPoint(rect.right - 1, rect.bottom - 1));
}

QImage PictureFor(HGDIOBJ object, int index) {
    const Picture* picture = PictureOf(object, index);
    if (!picture || picture->pixels.empty()) return {};
    // This constructor only refers to the pixels; the copy lets the image outlive the picture.
    return QImage(reinterpret_cast<const uchar*>(picture->pixels.data()), picture->width, picture->height,
                  4 * picture->width, QImage::Format_ARGB32)
        .copy();
}

void SetLooks() {
    QPalette palette(Ground());
    palette.setColor(QPalette::Base, Qt::white);
    palette.setColor(QPalette::Light, Qt::white);
    palette.setColor(QPalette::Midlight, QColor(227, 227, 227));
    palette.setColor(QPalette::Mid, QColor(160, 160, 160));
    palette.setColor(QPalette::Dark, QColor(160, 160, 160));
    palette.setColor(QPalette::Shadow, QColor(90, 90, 90));
    for (const auto role : {QPalette::Text, QPalette::WindowText, QPalette::ButtonText}) {
        palette.setColor(role, Qt::black);
        palette.setColor(QPalette::Disabled, role, DisabledText());
    }
    palette.setColor(QPalette::Disabled, QPalette::Base, Ground());
    palette.setColor(QPalette::Highlight, QColor(0, 90, 180));
    palette.setColor(QPalette::HighlightedText, Qt::white);
    QApplication::setStyle(QStyleFactory::create("Windows"));
    QApplication::setPalette(palette);
    QApplication::setFont(Letters());
}

void DrawText(QPainter& painter, const QRect& place, int flags, const QString& text, bool enabled) {
    painter.setPen(enabled ? QColor(Qt::black) : DisabledText());
    painter.drawText(place, flags, text);
}

void DrawFocus(QPainter& painter, const QRect& place) {
    QStyleOptionFocusRect option;
    option.rect = place;
    option.palette = QApplication::palette();
    option.backgroundColor = Ground();
    Style().drawPrimitive(QStyle::PE_FrameFocusRect, &option, &painter);
}
