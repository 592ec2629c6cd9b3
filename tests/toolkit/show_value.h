#pragma once

// Values as readable text, so that tests can compare whatever type they have: "I4 5", "BSTR a;b", "[UI1 1,
// UI1 2]".

#include <string>

#include "platform/platform.h"

inline std::string ShowValue(const VARIANT& value) {
    static constexpr const char* names[] = {"EMPTY",   "NULL",    "I2",      "I4",       "R4",    "R8",
                                            "CY",      "DATE",    "BSTR",    "DISPATCH", "ERROR", "BOOL",
                                            "VARIANT", "UNKNOWN", "DECIMAL", "?",        "I1",    "UI1",
                                            "UI2",     "UI4",     "I8",      "UI8",      "INT",   "UINT"};
    if (value.vt & VT_ARRAY) {
        VARTYPE type = VT_EMPTY;
        LONG lower = 0, upper = -1;
        SafeArrayGetVartype(value.parray, &type);
        SafeArrayGetLBound(value.parray, 1, &lower);
        SafeArrayGetUBound(value.parray, 1, &upper);
        std::string text;
        for (LONG i = lower; i <= upper; ++i) {
            CComVariant element;
            if (type == VT_VARIANT) {
                SafeArrayGetElement(value.parray, &i, static_cast<VARIANT*>(&element));
            } else {
                element.vt = type;
                SafeArrayGetElement(value.parray, &i, &element.bVal);
            }
            text += (text.empty() ? "" : ", ") + ShowValue(element);
        }
        return "[" + text + "]" + (upper < lower ? " of " + std::string(names[type]) : "");
    }
    std::string text = value.vt < std::size(names) ? names[value.vt] : std::to_string(value.vt);
    if (value.vt == VT_BSTR && !value.bstrVal) return text + " null";
    CComVariant shown;
    if (value.vt > VT_NULL && SUCCEEDED(VariantChangeTypeEx(&shown, &value, 1033, 0, VT_BSTR))) {
        text += " " + ToUtf8(ViewOf(shown.bstrVal));
    }
    return text;
}

// An array with the elements' type.
template <class... Values>
CComVariant ArrayOf(VARTYPE type, Values... values) {
    CComVariant array;
    array.parray = SafeArrayCreateVector(type, 0, sizeof...(values));
    array.vt = VT_ARRAY | type;
    [[maybe_unused]] LONG index = 0;
    [[maybe_unused]] const auto put = [&](auto value) {
        if constexpr (std::is_same_v<decltype(value), const char16_t*>) {
            SafeArrayPutElement(array.parray, &index, CComBSTR(value).m_str);
        } else if constexpr (std::is_pointer_v<decltype(value)>) {
            SafeArrayPutElement(array.parray, &index, value);
        } else {
            SafeArrayPutElement(array.parray, &index, &value);
        }
        ++index;
    };
    (put(values), ...);
    return array;
}
