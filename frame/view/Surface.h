#pragma once

// A top-level window on the desktop: one widget that shows a picture of all its windows, and tells them what
// a person does. The model is read and drawn by Copy only, never inside a Qt event; events only queue input.

#include <QBasicTimer>
#include <QImage>
#include <QRegion>
#include <QWidget>

#include "frame/view/Rows.h"

class Surface final : public QWidget {
public:
    explicit Surface(HWND window);

    // What has changed since the last time.
    void Copy();
    // Rows have moved in the view; the windows know nothing of it.
    bool Scrolled() const { return m_scrolled; }

protected:
    bool event(QEvent* event) override;
    void paintEvent(QPaintEvent* event) override;
    void timerEvent(QTimerEvent* event) override;
    void resizeEvent(QResizeEvent* event) override;
    void closeEvent(QCloseEvent* event) override;
    void mousePressEvent(QMouseEvent* event) override;
    void mouseDoubleClickEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;
    void wheelEvent(QWheelEvent* event) override;
    void inputMethodEvent(QInputMethodEvent* event) override;
    QVariant inputMethodQuery(Qt::InputMethodQuery query) const override;

private:
    // What a pressed button of the mouse does until it is released.
    struct Hold {
        enum What { Nothing, Text, Box, Item, Bar } what = Nothing;
        HWND control = nullptr;
        std::size_t anchor = 0;                     // Text: the end of the selection that stays
        QStyle::SubControl part = QStyle::SC_None;  // Bar
        QPoint grip;                                // Bar: where its thumb was taken
        QPoint at;                                  // Bar: the mouse
    };
    struct Copied {
        HWND window;
        std::uint64_t revision;
        QRect clip;
        bool operator==(const Copied&) const = default;
    };

    // The picture.
    void CopyFrame(const Window& window);
    void CopyPicture(const Scene& scene);
    void CopyBlinking(const Scene& scene);
    void CopyCaret(const Scene& scene);

    // The mouse.
    Scene Now() const;
    void Press(QMouseEvent& event, UINT message);
    bool PressBar(HWND control, const ScrollParts& bar, QPoint point);
    void PressPart(const SceneWindow& control, QPoint point, bool twice, bool extend);
    void SendMouse(UINT message, QPoint point, Qt::KeyboardModifiers modifiers, int wheel = 0) const;
    ScrollParts HeldBar() const;
    void MoveBar(QPoint point);
    void StepBar();
    void ScrollHeld(WORD request, int position);
    void ShowTip(QPoint point, QPoint onScreen);
    void ShowCursor(QPoint point);

    const HWND m_window;
    QImage m_picture;
    std::vector<Copied> m_copied;
    QRect m_list;  // the open one
    QSize m_size;  // of the window when it was copied last
    QRect m_caret;
    bool m_caretOn = true;
    QRegion m_blinking;  // what windows draw to come and go
    int m_blinkTime = 0;
    bool m_blinkingOn = true;
    bool m_scrolled = false;
    int m_wheel = 0;  // what is left of a notch
    Hold m_hold;
    QBasicTimer m_blink, m_flash, m_repeat, m_resize;
};
