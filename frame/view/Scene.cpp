/*
 * Flattens a window tree into a list in painting order, with places relative to the root. SceneOf
 * starts at the root, and Add goes down recursively, narrowing the clip at each level.
 */
#include "frame/view/Scene.h"

#include <algorithm>

#include "platform/window/controls.h"

namespace {

bool IsIcon(const Window& window) {
    return window.Kind() == WindowKind::Static && (window.Style() & SS_TYPEMASK) == SS_ICON;
}

void Add(const std::shared_ptr<Window>& window, const QRect& area, const QRect& clip,
         std::vector<SceneWindow>& windows) {
    const SceneWindow placed{window, area, area & clip};
    // Children are clipped to their parent, so nothing below can be visible either.
    if (placed.clip.isEmpty()) return;
    const bool plain = window->Kind() == WindowKind::Plain;
    if (!plain) windows.push_back(placed);
    const QRect client = placed.Client();
    // Icons mark their neighbours, so they stand above them.
    auto children = window->Children();
    // Icons move to the front, and the reversed loop then adds them last, above their siblings.
    // The partition is stable to keep the others in order.
    std::ranges::stable_partition(children, [](const auto& child) { return IsIcon(*child); });
    for (auto child = children.rbegin(); child != children.rend(); ++child) {
        if (!(*child)->Visible()) continue;
        const RECT& place = (*child)->Place();
        Add(*child,
            {client.left() + static_cast<int>(place.left), client.top() + static_cast<int>(place.top),
             static_cast<int>(place.right - place.left), static_cast<int>(place.bottom - place.top)},
            client & placed.clip, windows);
    }
    if (plain) windows.push_back(placed);
}

}  // namespace

QRect SceneWindow::Client() const {
    const int edge = window->Edge();
    return area.adjusted(edge, edge, -edge, -edge);
}

// The result points into `windows` and lasts only as long as that vector is unchanged.
const SceneWindow* Scene::Find(HWND window) const {
    for (const SceneWindow& one : windows)
        if (one.window->Handle() == window) return &one;
    return nullptr;
}

Scene SceneOf(const std::shared_ptr<Window>& root) {
    const RECT& place = root->Place();
    Scene scene{
        {0, 0, static_cast<int>(place.right - place.left), static_cast<int>(place.bottom - place.top)}, {}};
    // The root's own position is dropped and its visibility not tested.
    Add(root, scene.area, scene.area, scene.windows);
    return scene;
}
