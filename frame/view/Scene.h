#pragma once

// The visible windows of a tree, flat and in the order of painting.

#include <QRect>
#include <memory>
#include <vector>

#include "platform/window/model.h"

struct SceneWindow {
    std::shared_ptr<Window> window;
    QRect area;  // with its edge
    QRect clip;  // the part of it that its ancestors show

    QRect Client() const;
};

struct Scene {
    QRect area;  // of the root, which is there also when it is hidden
    // Parents come before their children, and the first child, which is on top, comes last. Plain windows
    // have no ground but may draw above their children, so they follow these.
    std::vector<SceneWindow> windows;

    const SceneWindow* Find(HWND window) const;
};
Scene SceneOf(const std::shared_ptr<Window>& root);
