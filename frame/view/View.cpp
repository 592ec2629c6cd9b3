#include "frame/view/View.h"

#include <QApplication>
#include <QImage>

#include "frame/view/Looks.h"
#include "frame/view/Paint.h"

namespace {

std::unique_ptr<QApplication> application;

bool HasDisplay() {
    return std::getenv("DISPLAY") || std::getenv("WAYLAND_DISPLAY") || std::getenv("QT_QPA_PLATFORM");
}

void StartQt() {
    if (application) return;
    if (!HasDisplay()) qputenv("QT_QPA_PLATFORM", "offscreen");
    static int count = 1;
    static char name[] = "tervin_frame";
    static char* words[] = {name, nullptr};
    application = std::make_unique<QApplication>(count, words);
    SetLooks();
}

}  // namespace

bool StartView() {
    StartQt();
    return QGuiApplication::platformName() != "offscreen";
}

void StopView() {
    application.reset();
}

bool SavePicture(HWND handle, const std::filesystem::path& file) {
    const auto window = Window::Find(handle);
    if (!window) return false;
    StartQt();
    const Scene scene = SceneOf(window);
    QImage image(scene.area.size(), QImage::Format_RGB32);
    if (image.isNull()) return false;
    QPainter painter(&image);
    PaintScene(painter, scene);
    painter.end();
    return image.save(QString::fromStdString(file.string()), "PNG");
}
