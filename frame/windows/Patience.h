#pragma once

// Windows and DTMs that cannot be used yet, because they still read or write.

#include <functional>

class Frame;
class Instance;

// Tries until it works. Throws what `use` throws as soon as nothing happens any more between frame, DTMs and
// devices, or after a minute.
void WhenUsable(Frame& frame, const std::function<void()>& use);

// Closes the shown user interface. Throws Refused when it stays open.
void CloseShown(Frame& frame);

// Closes all of the instance, and waits until its DTM has read what that has changed. Throws Refused when one
// stays open.
void CloseAllOf(Frame& frame, const Instance& instance);
