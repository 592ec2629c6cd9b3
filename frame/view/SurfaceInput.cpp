// What a person does on a surface.

#include <QApplication>
#include <QHelpEvent>
#include <QMouseEvent>

#include "frame/view/Keys.h"
#include "frame/view/Looks.h"
#include "frame/view/Surface.h"
#include "platform/window/controls/scroll_bar.h"
#include "platform/window/input.h"

namespace {

// A press on a bar steps once at once, again after 400 ms, and then every 50 ms.
constexpr int kFirstRepeat = 400, kRepeat = 50;  // milliseconds
// What one notch of the wheel moves: three rows where rows are scrolled, 45 units of position
// where a scroll bar window is.
constexpr int kWheelRows = 3;
constexpr int kWheelPixels = 45;

// Which control has a part of its own at this point. Labels and frames let the mouse through.
const SceneWindow* ControlAt(const Scene& scene, QPoint point) {
    // Searched from the end of the scene, so where clips overlap the later window wins.
    for (auto one = scene.windows.rbegin(); one != scene.windows.rend(); ++one) {
        if (!one->clip.contains(point)) continue;
        switch (one->window->Kind()) {
            case WindowKind::Static:
            case WindowKind::Plain:
            case WindowKind::Tooltip:
                continue;
            case WindowKind::Button:
                // A group box is a button by kind but lets the mouse through to what it surrounds;
                // other buttons fall through and are found.
                if ((one->window->Style() & BS_TYPEMASK) == BS_GROUPBOX) continue;
                [[fallthrough]];
            default:
                // The pointer leads into the scene's own list, so the caller must keep that scene
                // as long as it uses the control.
                return &*one;
        }
    }
    return nullptr;
}

// The vertical scroll bar that moves what stands at this point: that of the nearest window around it.
std::shared_ptr<ScrollBar> ScrollBarFor(const Window* window) {
    // The window's own children are looked through first, then its siblings, then the children of
    // each parent further out. Hidden, disabled and horizontal bars are passed over.
    for (; window; window = window->Parent())
        for (const auto& child : window->Children())
            if (child->Kind() == WindowKind::ScrollBar && child->Visible() && child->Enabled() &&
                static_cast<const ScrollBar&>(*child).Vertical())
                return std::static_pointer_cast<ScrollBar>(child);
    return nullptr;
}

// Tells bars that are windows from those drawn beside rows. The handle is looked up anew, so a
// control that has gone gives false.
bool IsScrollBar(HWND control) {
    const auto window = Window::Find(control);
    return window && window->Kind() == WindowKind::ScrollBar;
}

}  // namespace

// Builds the scene afresh on each call, as input that was just sent may have changed the windows.
// When the window has gone the scene is empty, and searches in it find nothing.
Scene Surface::Now() const {
    const auto window = Window::Find(m_window);
    return window ? SceneOf(window) : Scene{};
}

void Surface::SendMouse(UINT message, QPoint point, Qt::KeyboardModifiers modifiers, int wheel) const {
    const auto window = Window::Find(m_window);
    if (!window) return;
    // Points on the surface count from its outer corner, those of the message from inside the
    // edge: with an edge of 3, (10, 10) is sent as (7, 7).
    const int edge = window->Edge();
    InputMouse(m_window, message, {point.x() - edge, point.y() - edge}, ModifiersOf(modifiers), wheel);
}

// --- Keys ------------------------------------------------------------------------------------------------

// All keys are the windows' own: Qt would move its focus with some and run shortcuts with others.
bool Surface::event(QEvent* event) {
    switch (event->type()) {
        // Once this is accepted, Qt delivers the key as a plain KeyPress, which the next case
        // takes.
        case QEvent::ShortcutOverride:
            event->accept();
            return true;
        case QEvent::KeyPress:
        case QEvent::KeyRelease:
            SendKey(static_cast<const QKeyEvent&>(*event));
            event->accept();
            return true;
        case QEvent::ToolTip: {
            const auto& help = static_cast<const QHelpEvent&>(*event);
            ShowTip(help.pos(), help.globalPos());
            return true;
        }
        // An open list is closed when the desktop turns to another window. The event still goes on
        // to QWidget.
        case QEvent::WindowDeactivate:
            if (const OpenList list = OpenListOf(Now()); list.box)
                InputControl(list.box->Handle(), INPUT_OPEN, 0);
            break;
        default:
            break;
    }
    return QWidget::event(event);
}

void Surface::inputMethodEvent(QInputMethodEvent* event) {
    // Text that is still being composed has an empty commit string and is ignored; the windows get
    // it once it is final.
    if (!event->commitString().isEmpty()) TypeText(event->commitString().toStdU16String());
    event->accept();
}

QVariant Surface::inputMethodQuery(Qt::InputMethodQuery query) const {
    // Input methods work only while a caret has been copied; its rectangle tells them where to put
    // their own window.
    if (query == Qt::ImEnabled) return !m_caret.isEmpty();
    if (query == Qt::ImCursorRectangle) return m_caret;
    return QWidget::inputMethodQuery(query);
}

// --- Mouse -----------------------------------------------------------------------------------------------

void Surface::mousePressEvent(QMouseEvent* event) {
    Press(*event, event->button() == Qt::RightButton ? WM_RBUTTONDOWN : WM_LBUTTONDOWN);
}

void Surface::mouseDoubleClickEvent(QMouseEvent* event) {
    Press(*event, event->button() == Qt::RightButton ? WM_RBUTTONDOWN : WM_LBUTTONDBLCLK);
}

// Tries what lies on top first: an open list, then a scroll bar, then the control itself. What has
// to go on until the release is kept in m_hold, which mouseMoveEvent, StepBar and
// mouseReleaseEvent read.
void Surface::Press(QMouseEvent& event, UINT message) {
    if (event.button() != Qt::LeftButton && event.button() != Qt::RightButton) return;
    const QPoint point = event.position().toPoint();
    const Scene scene = Now();
    const SceneWindow* control = ControlAt(scene, point);
    m_hold = {};
    if (const OpenList list = OpenListOf(scene); list.box) {
        if (list.area.contains(point)) {
            // A press in the list is not sent to the window. Rows are picked at the release, so
            // the mouse may still slide to another one.
            if (!PressBar(list.box->Handle(), list.rows.Bar(), point))
                m_hold = {.what = Hold::Item, .control = list.box->Handle()};
            return;
        }
        // The box itself closes its list when it is pressed.
        if (!control || control->window != list.box) InputControl(list.box->Handle(), INPUT_OPEN, 0);
    }
    const bool left = message != WM_RBUTTONDOWN;
    // A bar beside rows takes the press for itself; the window gets no message for it.
    if (left && control && PressBar(control->window->Handle(), RowsOf(*control).Bar(), point)) return;
    // The window hears of the press before its part acts on it. PressPart works with the scene
    // taken before this message.
    SendMouse(message, point, event.modifiers());
    if (left && control)
        PressPart(*control, point, message == WM_LBUTTONDBLCLK, event.modifiers() & Qt::ShiftModifier);
}

void Surface::PressPart(const SceneWindow& control, QPoint point, bool twice, bool extend) {
    const HWND handle = control.window->Handle();
    const Rows rows = RowsOf(control);
    const int row = rows.Under(point);
    switch (control.window->Kind()) {
        case WindowKind::Edit: {
            const auto& edit = static_cast<const Edit&>(*control.window);
            const auto caret = static_cast<std::size_t>(EditLine(control).CaretAt(point.x()));
            if (twice) {
                // Selects the whole word and holds nothing, so moving the mouse afterwards leaves
                // the selection as it is.
                const auto [from, to] = edit.WordAt(caret);
                return InputControl(handle, INPUT_SELECT, from, static_cast<LPARAM>(to));
            }
            // With Shift the old anchor stays: anchor 2 and a press at 7 select from 2 to 7.
            // Without it both ends are 7, an empty selection that later moves stretch.
            m_hold = {.what = Hold::Text, .control = handle, .anchor = extend ? edit.Anchor() : caret};
            InputControl(handle, INPUT_SELECT, m_hold.anchor, static_cast<LPARAM>(caret));
            return;
        }
        case WindowKind::Tree: {
            if (row < 0) return;
            const auto& tree = static_cast<const Tree&>(*control.window);
            TreeItem* item = tree.Rows()[static_cast<std::size_t>(row)];
            // The small button toggles at each press, the rest of the row only at a double one; a
            // single press there picks the item. The item itself travels as a pointer in the
            // WPARAM.
            const bool button = TreeRowOf(tree, *item, rows.At(row)).button.contains(point);
            InputControl(handle, button || twice ? INPUT_TOGGLE : INPUT_PICK, reinterpret_cast<WPARAM>(item));
            return;
        }
        case WindowKind::ListBox:
            // Under gives a negative row where there is none, such as below the last; such a press
            // changes nothing.
            if (row >= 0) InputControl(handle, INPUT_PICK, static_cast<WPARAM>(row));
            return;
        case WindowKind::ComboBox:
            // Held so that a release over the list that has opened picks a row there.
            m_hold = {.what = Hold::Box, .control = handle};
            return;
        case WindowKind::ScrollBar:
            PressBar(handle, BarOf(control), point);
            return;
        default:
            return;
    }
}

void Surface::mouseMoveEvent(QMouseEvent* event) {
    const QPoint point = event->position().toPoint();
    ShowCursor(point);
    // A held bar keeps the mouse even when it has left the bar, so nothing else is marked or
    // selected on the way.
    if (m_hold.what == Hold::Bar) return MoveBar(point);
    // Over an open list the move marks a row and stops here; the windows beneath do not learn of
    // it. Without a list the area is empty and contains no point.
    if (const OpenList list = OpenListOf(Now()); list.area.contains(point)) {
        if (const int row = list.rows.Under(point); row >= 0)
            InputControl(list.box->Handle(), INPUT_MARK, static_cast<WPARAM>(row));
        return;
    }
    if (m_hold.what == Hold::Item) return;
    SendMouse(WM_MOUSEMOVE, point, event->modifiers());
    if (m_hold.what != Hold::Text) return;
    // Taken after the message, which may have changed or removed the edit; Find then gives null
    // and the selection is left alone.
    const Scene scene = Now();
    const SceneWindow* edit = scene.Find(m_hold.control);
    // The anchor stays and the caret follows: a drag from 3 to 8 sends 3 and 8, and one back to 1
    // sends 3 and 1.
    if (edit) InputControl(m_hold.control, INPUT_SELECT, m_hold.anchor, EditLine(*edit).CaretAt(point.x()));
}

void Surface::ShowCursor(QPoint point) {
    const Scene scene = Now();
    const SceneWindow* control = ControlAt(scene, point);
    // While a list is open the arrow stays, even over an edit.
    const bool text = control && control->window->Kind() == WindowKind::Edit && !OpenListOf(scene).box;
    setCursor(text ? Qt::IBeamCursor : Qt::ArrowCursor);
}

void Surface::mouseReleaseEvent(QMouseEvent* event) {
    const QPoint point = event->position().toPoint();
    // The hold is taken out first, so whatever the calls below set off finds no button held.
    const Hold hold = std::exchange(m_hold, {});
    m_repeat.stop();
    // A list may be opened, run through and left in one go.
    if (hold.what == Hold::Item || hold.what == Hold::Box) {
        const OpenList list = OpenListOf(Now());
        // The list may have closed since the press; the row is then -1, as it is beside the rows.
        const int row = list.box ? list.rows.Under(point) : -1;
        if (row >= 0) InputControl(hold.control, INPUT_PICK, static_cast<WPARAM>(row));
        // The press of an Item hold was kept from the window, so its release is too. That of a Box
        // hold was sent, so a release off the list goes on below as a button up.
        if (row >= 0 || hold.what == Hold::Item) return;
    }
    if (hold.what == Hold::Bar) {
        // Ends the scrolling for a bar that is a window. Rows were moved directly and need no end.
        if (IsScrollBar(hold.control)) InputControl(hold.control, INPUT_SCROLL, SB_ENDSCROLL);
        return;
    }
    SendMouse(event->button() == Qt::RightButton ? WM_RBUTTONUP : WM_LBUTTONUP, point, event->modifiers());
}

void Surface::wheelEvent(QWheelEvent* event) {
    constexpr int kNotch = 120;
    // Fine wheels send parts of a notch, which add up: three turns of 50 give 0, 0 and 1 notch,
    // with 30 left over. Turned back, -150 gives -1 and leaves -30.
    m_wheel += event->angleDelta().y();
    const int notches = m_wheel / kNotch;
    m_wheel %= kNotch;
    if (notches == 0) return;

    const QPoint point = event->position().toPoint();
    const Scene scene = Now();
    const SceneWindow* control = ControlAt(scene, point);
    if (!control) return;
    const OpenList list = OpenListOf(scene);
    const bool inList = list.area.contains(point);
    const Rows rows = inList ? list.rows : RowsOf(*control);
    if (inList || !rows.bar.isEmpty()) {
        // Turning up is positive and goes towards the first row: from top row 10, one notch asks
        // for 7.
        ScrollRows(inList ? list.box->Handle() : control->window->Handle(), rows.top - kWheelRows * notches);
        // Moving rows does not count as a change of the windows, so this flag is what makes
        // Desk::Copy draw the surface again.
        m_scrolled = true;
        return;
    }
    // Whoever scrolls a page must not change the values that pass under the mouse.
    const auto bar = ScrollBarFor(control->window.get());
    if (!bar) return SendMouse(WM_MOUSEWHEEL, point, event->modifiers(), notches);
    // From position 100, two notches up give 10; three give -35, which the clamp raises to nMin.
    const int position = bar->Info().nPos - notches * kWheelPixels;
    InputControl(bar->Handle(), INPUT_SCROLL, SB_THUMBTRACK,
                 std::clamp(position, bar->Info().nMin, bar->Last()));
    // Closes the tracking request above, as a release does after a drag of the thumb.
    InputControl(bar->Handle(), INPUT_SCROLL, SB_ENDSCROLL);
}

// --- Scroll bars -----------------------------------------------------------------------------------------
// Those that are windows ask for a new position; those of rows belong to the view.

ScrollParts Surface::HeldBar() const {
    // The bar is worked out anew each time, because every step moves its thumb and its range may
    // change. It is empty when the control has gone, which callers check by its place. An open
    // list comes first, as its bar is held under the handle of its box.
    const Scene scene = Now();
    if (const OpenList list = OpenListOf(scene); list.box && list.box->Handle() == m_hold.control)
        return list.rows.Bar();
    const SceneWindow* control = scene.Find(m_hold.control);
    if (!control) return {};
    return control->window->Kind() == WindowKind::ScrollBar ? BarOf(*control) : RowsOf(*control).Bar();
}

bool Surface::PressBar(HWND control, const ScrollParts& bar, QPoint point) {
    // Outside the bar nothing is touched, so the caller can go on with the same press.
    if (!bar.place.contains(point)) return false;
    m_hold = {.what = Hold::Bar,
              .control = control,
              .part = bar.Under(point),
              .grip = point - bar.Thumb().topLeft(),
              .at = point};
    // The thumb waits for the mouse to move; it neither steps nor repeats.
    if (m_hold.part == QStyle::SC_ScrollBarSlider) return true;
    StepBar();
    // Must come after StepBar, which starts the same timer with the short time; this start
    // replaces it with the longer first wait.
    m_repeat.start(kFirstRepeat, this);
    return true;
}

void Surface::MoveBar(QPoint point) {
    // Kept for every part, since StepBar checks whether the mouse is still on the one that was
    // pressed.
    m_hold.at = point;
    const ScrollParts bar = HeldBar();
    if (!bar.place.isEmpty() && m_hold.part == QStyle::SC_ScrollBarSlider)
        ScrollHeld(SB_THUMBTRACK, bar.PositionAt(point - m_hold.grip));
}

// Again and again while the mouse is held on the same part.
void Surface::StepBar() {
    m_repeat.start(kRepeat, this);
    const ScrollParts bar = HeldBar();
    // Stops stepping when the mouse has left the part, or when a paged thumb has arrived under it.
    // The timer runs on, so coming back to the part resumes.
    if (bar.place.isEmpty() || bar.Under(m_hold.at) != m_hold.part) return;
    switch (m_hold.part) {
        case QStyle::SC_ScrollBarSubLine:
            return ScrollHeld(SB_LINEUP, bar.position - 1);
        case QStyle::SC_ScrollBarAddLine:
            return ScrollHeld(SB_LINEDOWN, bar.position + 1);
        case QStyle::SC_ScrollBarSubPage:
            // At position 25 with a page of 10 this asks for 15.
            return ScrollHeld(SB_PAGEUP, bar.position - bar.page);
        case QStyle::SC_ScrollBarAddPage:
            return ScrollHeld(SB_PAGEDOWN, bar.position + bar.page);
        default:
            return;
    }
}

void Surface::ScrollHeld(WORD request, int position) {
    // A bar that is a window is told the kind of request, and gets a position only for its thumb.
    // For rows the position worked out here is used directly.
    if (IsScrollBar(m_hold.control))
        return InputControl(m_hold.control, INPUT_SCROLL, request, request == SB_THUMBTRACK ? position : 0);
    ScrollRows(m_hold.control, position);
    m_scrolled = true;
}
