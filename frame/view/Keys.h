#pragma once

#include <QKeyEvent>

// Modifiers as input.h counts them.
unsigned ModifiersOf(Qt::KeyboardModifiers modifiers);
// Queues the key for the windows.
void SendKey(const QKeyEvent& event);
