#pragma once

// Windows and DTMs that cannot be used yet, because they still read or write.

#include <functional>

class Frame;
class Instance;

// Tries until it works. Throws what `use` throws as soon as nothing happens any more between frame, DTMs and
// devices, or after a minute.
void WhenUsable(Frame& frame, const std::function<void()>& use);

// Until the DTM has left its line alone for a moment.
void WaitWhileBusy(Frame& frame, const Instance& instance);

// Closes the shown user interface, or all of the instance. Throws Refused when one stays open.
void CloseShown(Frame& frame);
void CloseAllOf(Frame& frame, const Instance& instance);
