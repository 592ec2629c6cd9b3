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

// Waits until the DTM has transferred what its user interfaces have left to it when they closed. Throws
// Refused when that is cancelled.
void WaitForClosed(Frame& frame, Instance& instance);

// Closes all of the instance, and waits for what they leave. Throws Refused also when one stays open.
void CloseAllOf(Frame& frame, Instance& instance);
