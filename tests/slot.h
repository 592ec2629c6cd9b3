#pragma once

// The position of a method in its interface.

#include <array>
#include <bit>
#include <cstddef>

// A pointer to a virtual member function holds its distance in bytes, plus 1 on most processors.
template <class Method>
std::size_t SlotOf(Method method) {
    return std::bit_cast<std::array<std::size_t, 2>>(method)[0] / sizeof(void*);
}

struct SlotRow {
    std::size_t expected;
    std::size_t slot;
    const char* method;
};
#define SLOT(expected, Interface, method)                             \
    SlotRow {                                                         \
        expected, SlotOf(&Interface::method), #Interface "::" #method \
    }
