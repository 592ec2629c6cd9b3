// What a surface shows.

#include "frame/view/Surface.h"

#include <QApplication>
#include <QCloseEvent>
#include <QPainter>
#include <QScreen>

#include "frame/view/Looks.h"
#include "frame/view/Paint.h"
#include "platform/window/input.h"

namespace {

constexpr QSize kFrameSize(16, 48);  // what desktops put around a window

}  // namespace

Surface::Surface(HWND window) : m_window(window) {
    // Qt no longer clears the background, so paintEvent has to cover every pixel itself.
    setAttribute(Qt::WA_OpaquePaintEvent);
    setAttribute(Qt::WA_InputMethodEnabled);
    setFocusPolicy(Qt::StrongFocus);
    setMouseTracking(true);
}

// --- Copying ---------------------------------------------------------------------------------------------

void Surface::Copy() {
    const auto window = Window::Find(m_window);
    if (!window) return;
    CopyFrame(*window);
    const Scene scene = SceneOf(window);
    CopyPicture(scene);
    CopyCaret(scene);
}

void Surface::CopyFrame(const Window& window) {
    setWindowTitle(TextOf(window.Text()));
    ShowCursor(mapFromGlobal(QCursor::pos()));
    const QSize size = RectOf(window.Place()).size();
    if (size != this->size()) {
        // `m_size` is the size last copied from the window. If the window's size differs from it,
        // the window has changed and the widget follows, unless maximized; otherwise the widget is
        // the one that changed, and the timer reports its size back.
        if (size != m_size && !isMaximized())
            resize(size.boundedTo(screen()->availableSize() - kFrameSize));
        else if (window.Enabled())
            m_resize.start(0, this);  // the user's size is not the window's yet
    }
    m_size = size;
}

void Surface::CopyPicture(const Scene& scene) {
    std::vector<Copied> copied;
    for (const SceneWindow& one : scene.windows)
        copied.push_back({one.window->Handle(), one.window->Revision(), one.clip});
    QRegion changed;
    // Compares only handles and their order. If they match, both lists have the same length, and
    // the loop below may compare revisions and clips by index.
    const bool same = std::ranges::equal(copied, m_copied, {}, &Copied::window, &Copied::window);
    const double scale = devicePixelRatioF();
    const LettersAt letters(scale);
    const QSize size = PictureSize(scene.area.size(), scale);
    if (!same || m_picture.size() != size || std::exchange(m_scrolled, false))
        changed = scene.area;
    else
        for (std::size_t i = 0; i < copied.size(); ++i)
            if (!(copied[i] == m_copied[i])) changed |= QRegion(copied[i].clip) | m_copied[i].clip;
    m_copied = std::move(copied);

    const QRect list = OpenListOf(scene).area;
    // The open list is not a window of the scene, so its area is added by hand. Once closed it is
    // empty, and the old area makes what was beneath it be painted again.
    changed |= QRegion(list) | m_list;
    m_list = list;
    if (changed.isEmpty()) return;

    // A new size has already marked the whole area as changed, so the empty picture gets filled
    // completely.
    if (m_picture.size() != size) m_picture = EmptyPicture(scene.area.size(), scale);
    QPainter painter(&m_picture);
    PaintScene(painter, scene, changed);
    update(changed);
    CopyBlinking(scene);
}

void Surface::CopyBlinking(const Scene& scene) {
    QRegion blinking;
    int time = 0;
    for (const SceneWindow& one : scene.windows) {
        if (one.window->Kind() != WindowKind::Plain) continue;
        for (const DrawItem& item : DrawingOf(one.window->Handle())) {
            if (item.blinkTime == 0) continue;
            blinking |= RectOf(item.place).translated(one.Client().topLeft()) & one.clip;
            // One timer serves all, so the last time found holds for every item.
            time = item.blinkTime;
        }
    }
    // Unchanged items keep their rhythm; restarting at each copy could hold them lit.
    if (blinking == m_blinking && time == m_blinkTime) return;
    update(m_blinking);
    m_blinking = blinking;
    m_blinkTime = time;
    m_blinkingOn = true;
    m_flash.stop();
    if (time > 0) m_flash.start(time, this);
}

void Surface::CopyCaret(const Scene& scene) {
    QRect caret;
    for (const SceneWindow& one : scene.windows)
        if (one.window->Kind() == WindowKind::Edit && one.window->Handle() == GetFocus())
            caret = EditLine(one).Caret(static_cast<const Edit&>(*one.window).Caret()) & one.clip;
    // A caret that stays put goes on blinking undisturbed, while one that moves is shown at once
    // and starts a new period.
    if (caret == m_caret) return;
    update(m_caret);
    update(caret);
    m_caret = caret;
    m_caretOn = true;
    m_blink.stop();
    if (const int time = QApplication::cursorFlashTime(); time > 0 && !caret.isEmpty())
        m_blink.start(time / 2, this);
}

// --- The widget ------------------------------------------------------------------------------------------

void Surface::paintEvent(QPaintEvent* event) {
    QPainter painter(this);
    // The widget can be larger than the window, for instance during a resize; the picture does not
    // reach there.
    if (!QRect({}, m_size).contains(event->rect())) painter.fillRect(event->rect(), Ground());
    painter.drawImage(0, 0, m_picture);
    // Blinking parts and the caret are laid over the picture, which stays as it is, so neither
    // needs the scene painted again.
    if (!m_blinkingOn)
        for (const QRect& gone : m_blinking) painter.fillRect(gone, Ground());
    if (m_caretOn && isActiveWindow()) painter.fillRect(m_caret, Qt::black);
}

void Surface::timerEvent(QTimerEvent* event) {
    if (event->timerId() == m_blink.timerId()) {
        m_caretOn = !m_caretOn;
        update(m_caret);
    } else if (event->timerId() == m_flash.timerId()) {
        m_blinkingOn = !m_blinkingOn;
        update(m_blinking);
    } else if (event->timerId() == m_repeat.timerId()) {
        StepBar();
    } else if (event->timerId() == m_resize.timerId()) {
        // These timers repeat, so stopping makes this one fire once. The sizes may have come to
        // agree meanwhile, and then there is nothing to report.
        m_resize.stop();
        if (size() != m_size) InputControl(m_window, INPUT_RESIZE, static_cast<WPARAM>(width()), height());
    }
}

// While a user drags the frame, the windows follow every now and then.
void Surface::resizeEvent(QResizeEvent*) {
    // A running timer is not restarted, so a long drag reports about every 30 milliseconds instead
    // of only at its end.
    if (size() != m_size && !m_resize.isActive()) m_resize.start(30, this);
}

// The window decides; one that a message box has disabled stays.
void Surface::closeEvent(QCloseEvent* event) {
    // Without this Qt would close the widget itself, before the window has handled WM_CLOSE.
    event->ignore();
    if (IsWindowEnabled(m_window)) PostMessageA(m_window, WM_CLOSE, 0, 0);
}
