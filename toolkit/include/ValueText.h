#pragma once

// Text of a value and value of a text: for people, who see parameters on pages, displays and in printed
// documents, and for data, which must come back as it was.

#include <optional>
#include <string>
#include <string_view>

#include "toolkit/include/interfaces/Parameters.h"
#include "toolkit/parameters/ParamCollection.h"

// --- For people -----------------------------------------------------------------------------------------

// How a parameter is written and read.
struct TextForm {
    VARTYPE type = VT_EMPTY;             // of the parameter; a text is read as this
    USHORT valueType = VALTYPE_DEFAULT;  // an enumeration shows the labels of its choices
    CComVariant choices;
    // Of printf: "%.3f", "%d", "%02X". One that does not fit the type, or has other text in it, counts as
    // none; an enumeration with a format shows its number.
    std::u16string format;
    int decimals = -1;         // of real numbers, where the device tells them; goes before the format's
    bool forDocument = false;  // printed documents are the same in every country
};

// With type, value type and choices of a parameter; where one cannot be had it stays as it is by default.
TextForm TextFormOf(IqoFdtParameterInfo* parameters, DWORD id);

std::u16string TextOfValue(const VARIANT& value, const TextForm& form);

// Nothing for a text that is no value of the type: no complete number, a fraction for a whole number, a label
// that is not among the choices. A VT_R4 is rounded to what the page shows, or to the device's decimals when
// these are more. VT_EMPTY for a byte array without text.
std::optional<CComVariant> ValueOfText(std::u16string_view text, const TextForm& form);

// With the decimal sign of the system's locale. Empty when it is infinite or no number.
std::u16string NumberText(double number, int decimals);
std::u16string ExactNumberText(float number, int decimals);  // with more where that is not the number

// How many decimals a format asks for; nothing when it is none for real numbers.
std::optional<int> DecimalsOf(std::u16string_view format);

// --- For data -------------------------------------------------------------------------------------------

// From this text the same value is read again, also one that is infinite or no number.
std::u16string ExactTextOf(const VARIANT& value);
// Takes a comma as well as a point, and no fraction for a whole number. The value is unchanged on failure.
HRESULT ReadExactText(std::u16string_view text, VARTYPE type, VARIANT* value);
