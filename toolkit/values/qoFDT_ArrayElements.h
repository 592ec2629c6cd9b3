#pragma once

// The elements of a one-dimensional array in place, for loops without a copy of each.

#include <span>

#include "platform/platform.h"

// While this lives the array can neither be resized nor destroyed. Element is the C++ type of elementType:
// BYTE for VT_UI1, BSTR for VT_BSTR, VARIANT for VT_VARIANT.
template <class Element>
class ArrayElements {
public:
    ArrayElements(const VARIANT& value, VARTYPE elementType) {
        if (value.vt != (VT_ARRAY | elementType)) return;
        Open(value.parray);
    }
    explicit ArrayElements(SAFEARRAY* array) { Open(array); }
    ~ArrayElements() {
        if (SUCCEEDED(m_result)) SafeArrayUnaccessData(m_array);
    }
    ArrayElements(const ArrayElements&) = delete;
    ArrayElements& operator=(const ArrayElements&) = delete;

    // E_INVALIDARG for a value of another type or an array of more dimensions, E_UNEXPECTED for a null array.
    // There are no elements then.
    HRESULT Result() const { return m_result; }

    std::span<Element> Items() const { return m_items; }
    Element* begin() const { return m_items.data(); }
    Element* end() const { return m_items.data() + m_items.size(); }
    std::size_t size() const { return m_items.size(); }
    Element& operator[](std::size_t index) const { return m_items[index]; }

private:
    void Open(SAFEARRAY* array) {
        if (!array) {
            m_result = E_UNEXPECTED;
            return;
        }
        if (SafeArrayGetDim(array) != 1) return;
        LONG lower = 0, upper = -1;
        SafeArrayGetLBound(array, 1, &lower);
        SafeArrayGetUBound(array, 1, &upper);
        void* data = nullptr;
        m_result = SafeArrayAccessData(array, &data);
        if (FAILED(m_result)) return;
        m_array = array;
        m_items = {static_cast<Element*>(data), static_cast<std::size_t>(LONGLONG{upper} - lower + 1)};
    }

    HRESULT m_result = E_INVALIDARG;
    SAFEARRAY* m_array = nullptr;
    std::span<Element> m_items;
};
