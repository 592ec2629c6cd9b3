#pragma once

// Lists inside one value: enumerations (VT_ARRAY|VT_BSTR) and lists of values (VT_ARRAY|VT_VARIANT).

#include <functional>
#include <span>
#include <string_view>

#include "platform/platform.h"

// An entry of an enumeration is a text like "128;Write protection is active"; an x before the ";" makes the
// number hexadecimal ("0x1F;Mask").
struct EnumEntry {
    LONG value;
    std::u16string_view label;  // part of the entry's text
};
EnumEntry ParseEnumEntry(std::u16string_view entry);

// The index counts from 0 whatever the array's lower bound; beyond the entries it is E_UNEXPECTED.
HRESULT GetEnumEntryByIndex(const VARIANT& list, LONG index, LONG* value, BSTR* label);
// The first entry with this value.
bool FindEnumEntryByValue(const VARIANT& list, LONG value, LONG* index, BSTR* label);
// The number of texts in a VT_ARRAY|VT_BSTR; E_INVALIDARG and 0 for anything else.
HRESULT GetStringArrayCount(const VARIANT& list, LONG* count);
// An enumeration from a table of UTF-8 texts, up to the first empty one; VT_EMPTY for none.
CComVariant CreateStringArrayVariant(std::span<const char* const> texts);

// Gives every entry of an enumeration the label that `relabel` makes of its old one. The list stays as it was
// on failure.
HRESULT ReplaceEnumLabels(VARIANT* list, const std::function<void(LONG value, CComBSTR& label)>& relabel);

// Count and lower bound of the first dimension; 0 and 0 for a value that is no array.
HRESULT GetVariantArrayBounds(LONG* count, LONG* lowerBound, const VARIANT& value);
// A copy of an element of a VT_ARRAY|VT_VARIANT; the index counts from the array's lower bound.
HRESULT GetVariantArrayElement(VARIANT* element, const VARIANT& list, LONG index);

// Adds a copy to a VT_ARRAY|VT_VARIANT; VT_EMPTY becomes a list of one. E_INVALIDARG, and the list as it was,
// for any other type.
HRESULT AppendVariantToArray(const VARIANT& value, VARIANT* list);
// [first, second], the form of the messages to pages.
HRESULT PackVariantPair(const VARIANT& first, const VARIANT& second, VARIANT* pair);
// [id as VT_UI4].
HRESULT SingleIdArray(DWORD id, VARIANT* list);
