#pragma once

// Where brushes, pictures and image lists are kept. For the sources here only.

#include <map>

#include "platform/window/drawing.h"

class GraphicObjects {
public:
    HGDIOBJ Add(std::vector<Picture> pictures);
    bool Remove(HGDIOBJ object) { return m_objects.erase(object) != 0; }
    std::vector<Picture>* Find(HGDIOBJ object);

private:
    std::map<HGDIOBJ, std::vector<Picture>> m_objects;  // a brush has one pixel
};
