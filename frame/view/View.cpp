/*
 * Starts Qt, keeps a Surface for each visible top-level window that is not a tooltip, and writes
 * pictures of windows to files. StartView gives the thread a QtWaiter whose serving waits call
 * Desk::Copy, which adds and drops surfaces and has them copied when the windows have changed or
 * rows were scrolled. Application, desk and waiter are globals made in that order, and StopView
 * takes them down in reverse. SavePicture needs the application but no desk.
 */
#include "frame/view/View.h"

#include <QApplication>
#include <QBuffer>
#include <QWindow>
#include <cstdio>
#include <cstdlib>
#include <map>

#include "frame/ReplaceFile.h"
#include "frame/view/Clipboard.h"
#include "frame/view/Looks.h"
#include "frame/view/Paint.h"
#include "frame/view/Surface.h"
#include "frame/view/Waiter.h"
#include "platform/window/input.h"

namespace {

std::unique_ptr<QApplication> application;

void StartQt() {
    if (application) return;
    // A desktop that cannot be reached would end the program: the last of the list works everywhere.
    const char* desktop = std::getenv("QT_QPA_PLATFORM");
    const char* usual = std::getenv("WAYLAND_DISPLAY") ? "wayland;xcb" : std::getenv("DISPLAY") ? "xcb" : "";
    // Has to be set before the application is made, which reads it. Qt tries the names in turn:
    // under Wayland the list is "wayland;xcb;offscreen".
    qputenv("QT_QPA_PLATFORM", QByteArray(desktop ? desktop : usual) + ";offscreen");
    // It tells developers of missing folders and plugins; what matters to users, the frame says itself.
    qInstallMessageHandler([](QtMsgType type, const QMessageLogContext&, const QString& text) {
        if (type == QtFatalMsg) std::fprintf(stderr, "%s\n", text.toUtf8().data());
    });
    // QApplication keeps references to the count and the words for its whole life, so they are
    // static.
    static int count = 1;
    static char name[] = "tervin_frame";
    static char* words[] = {name, nullptr};
    application = std::make_unique<QApplication>(count, words);
    // Surfaces come and go with their windows; closing the last one must not ask the program to
    // quit.
    QApplication::setQuitOnLastWindowClosed(false);
    SetLooks();
}

// --- The windows on the desktop --------------------------------------------------------------------------

class Desk {
public:
    // What has changed since the last time.
    void Copy();

private:
    void Show(const Window& window);

    std::map<HWND, std::unique_ptr<Surface>> m_surfaces;
    std::map<HWND, bool> m_maximised;  // windows that were shown before
    std::uint64_t m_revision = ~0ull;
    bool m_copying = false;
};

void Desk::Copy() {
    // Stands before the guard, so it runs in a nested call too.
    GiveClipboard();
    // Drawing may wait, and a serving wait calls Copy again. The inner call has to leave here, as
    // the outer one is still walking through m_surfaces.
    if (std::exchange(m_copying, true)) return;  // a window that draws itself has waited
    const bool changed = std::exchange(m_revision, WindowsRevision()) != m_revision;
    if (changed) {
        const auto windows = TopLevelWindows();
        const auto shown = [](const auto& window) {
            return window->Visible() && window->Kind() != WindowKind::Tooltip;
        };
        std::erase_if(m_surfaces, [&](const auto& one) {
            const bool stays = std::ranges::any_of(
                windows, [&](const auto& window) { return window->Handle() == one.first && shown(window); });
            // Remembered beyond the surface, so a window that is hidden and shown again comes back
            // maximised.
            if (!stays) m_maximised[one.first] = one.second->isMaximized();
            return !stays;
        });
        for (const auto& window : windows)
            if (shown(window) && !m_surfaces.contains(window->Handle())) Show(*window);
    }
    for (const auto& [handle, surface] : m_surfaces)
        if (changed || surface->Scrolled()) surface->Copy();
    m_copying = false;
}

void Desk::Show(const Window& window) {
    auto& surface = m_surfaces[window.Handle()];
    surface = std::make_unique<Surface>(window.Handle());
    // Copied before it is shown, so it comes up with its picture already taken.
    surface->Copy();
    // A message box goes with the window that it belongs to.
    for (const auto& [handle, other] : m_surfaces) {
        const auto owner = Window::Find(handle);
        if (std::ranges::find(owner->Popups(), window.Handle()) == owner->Popups().end()) continue;
        surface->setWindowFlag(Qt::Dialog);
        surface->setFixedSize(surface->size());
        surface->winId();  // makes the window of the desktop
        // windowHandle() would be null had winId() not been called before.
        surface->windowHandle()->setTransientParent(other->windowHandle());
        // Centres the box: with the other's centre at (500, 400), a box of 200 by 100 has its own
        // at (99, 49) and moves to (401, 351).
        surface->move(other->geometry().center() - surface->rect().center());
    }
    // A window not seen before gets a new entry here, which is false.
    if (m_maximised[window.Handle()])
        surface->showMaximized();
    else
        surface->show();
    surface->activateWindow();
}

std::unique_ptr<Desk> desk;
std::shared_ptr<QtWaiter> waiter;

}  // namespace

#ifdef __SANITIZE_THREAD__
// Qt's drawing uses threads of its own, whose locks the sanitizer does not see.
extern "C" __attribute__((visibility("default"))) const char* __tsan_default_suppressions() {
    return "called_from_lib:libQt6Core.so\ncalled_from_lib:libQt6Gui.so\n";
}
#endif

bool StartView() {
    StartQt();
    if (!desk) {
        desk = std::make_unique<Desk>();
        // The waiter reaches the desk through the global, so the desk must be there as long as the
        // thread waits with it.
        waiter = std::make_shared<QtWaiter>([] { desk->Copy(); });
        SetThreadWaiter(waiter);
    }
    // Qt ends up on this platform when none of the names before it in the list could be used, or
    // when it was asked for.
    return QGuiApplication::platformName() != "offscreen";
}

void StopView() {
    if (waiter) {
        // The thread lets go of the waiter first. Close then cuts it from Qt's dispatcher, since
        // other threads may still hold it and wake it.
        SetThreadWaiter(nullptr);
        waiter->Close();
    }
    waiter.reset();
    // Surfaces are widgets and have to go before the application does.
    desk.reset();
    application.reset();
}

bool SavePicture(HWND handle, const std::filesystem::path& file, double scale) {
    const auto window = Window::Find(handle);
    if (!window) return false;
    StartQt();
    const Scene scene = SceneOf(window);
    QImage image = EmptyPicture(scene.area.size(), scale);
    const LettersAt letters(scale);
    if (image.isNull()) return false;
    QPainter painter(&image);
    PaintScene(painter, scene, scene.area);
    painter.end();
    // The picture is encoded in memory first, so ReplaceFile is reached only with a complete PNG.
    // An empty answer from it counts as success.
    QBuffer content;
    return image.save(&content, "PNG") &&
           ReplaceFile(file.string(), std::string_view(content.data().data(), content.data().size())).empty();
}
