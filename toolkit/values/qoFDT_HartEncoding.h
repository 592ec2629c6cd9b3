#pragma once

// Parameter values in the data bytes of HART commands. The protocol object knows where a parameter lies and
// of which type it is; these functions do the rest.

#include <span>
#include <string_view>

#include "toolkit/values/qoFDT_DeviceBytes.h"

struct IXMLDOMNode;

namespace hart {

// Where a value lies in a command's data, in bits (CopyBits tells how they count).
struct BitField {
    DWORD offset;
    DWORD length;

    ULONGLONG End() const { return ULONGLONG{offset} + length; }
    DWORD Bytes() const { return length / 8 + (length % 8 != 0); }
};

// A value's hex text, cut to a field of so many bytes: numbers keep their least significant bytes, texts and
// byte arrays their first.
HRESULT ValueToHexString(const VARIANT& value, DWORD bytes, BSTR* hex, DWORD flags = 0);

// All four answer E_INVALIDARG, and change nothing, when the field does not fit into the data.
HRESULT CopyValueIntoArray(const VARIANT& value, BitField field, std::span<BYTE> data, DWORD flags = 0);
HRESULT ValueFromArray(BitField field, std::span<const BYTE> data, VARTYPE type, VARIANT* value,
                       DWORD flags = 0);

// Packed ASCII: four characters in three bytes, capitals only; a character that it lacks is written as '?'.
// The text is filled up with blanks, which stay when it is read.
HRESULT CopyPackedAsciiValueIntoArray(const VARIANT& text, BitField field, std::span<BYTE> data);
HRESULT PackedAsciiFromArray(BitField field, std::span<const BYTE> data, VARIANT* text);
// Whether it has every character, small letters as capitals.
bool IsPackable(std::u16string_view text);

// A parameter's type information is an XML text: a tree of "Struct", "Array" and "Simple" elements below
// "TypeInformation", with positions and lengths in bits.

// The type that a "Simple" type information names, VT_EMPTY when the text is no XML; E_FAIL when it describes
// anything else.
HRESULT GetSimpleDataType(const OLECHAR* typeInformation, VARTYPE* type);

// Reverses the bytes of every described element of 16 bits or more, in place.
HRESULT ApplyTypeInfo(const OLECHAR* typeInformation, std::span<BYTE> data);

}  // namespace hart
