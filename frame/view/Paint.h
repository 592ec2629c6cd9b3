#pragma once

// How windows look.

#include <QPainter>

#include "frame/view/Rows.h"

// The windows of a scene, and the open list of a combo box above them. Only this part of it.
void PaintScene(QPainter& painter, const Scene& scene, const QRegion& part);

// Of one class each; the painter is clipped to the window's client area.
void PaintButton(QPainter& painter, const SceneWindow& button);
void PaintEdit(QPainter& painter, const SceneWindow& edit);
void PaintRichEdit(QPainter& painter, const SceneWindow& edit);
void PaintComboBox(QPainter& painter, const SceneWindow& box);
void PaintListBox(QPainter& painter, const SceneWindow& list);
void PaintTree(QPainter& painter, const SceneWindow& tree);

void PaintOpenList(QPainter& painter, const OpenList& list);
