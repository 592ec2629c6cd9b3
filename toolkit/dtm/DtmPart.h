#pragma once

// What all parts of one COM object share.
//
// A DTM object and a process channel are each one COM object made of parts: classes that bring a group of
// interfaces and the data behind them. A part reaches its neighbours only through the object's own
// interfaces, so every part can stand in a small object of its own for tests.

#include "platform/platform.h"

struct DtmProfile;

class DtmPart {
public:
    // The object's identity, to be asked for the interfaces of its other parts. Not counted.
    virtual IUnknown* GetControllingUnknown() = 0;
    // What is constant in this library.
    virtual const DtmProfile& Profile() const = 0;

protected:
    ~DtmPart() = default;

    // The neighbour's interface, counted; null when the object has none.
    template <class Interface>
    CComQIPtr<Interface> Neighbour() {
        return CComQIPtr<Interface>(GetControllingUnknown());
    }
};
