#pragma once

// Values in streams. Frames keep them for years, so the bytes never change. All numbers are little-endian.
//
//     type   2 bytes, the VARTYPE
//     value  numbers, VT_BOOL, VT_DATE: their 1, 2, 4 or 8 bytes
//            VT_UNKNOWN, VT_DISPATCH: class id, then what the object writes; a null object has CLSID_NULL
//            any other type: the value as text record
//
//     text record   4 bytes: length in bytes with the closing zero, 0 for a null text
//                   UTF-16 text and closing zero
//
// Two forms exist, which differ in arrays:
//
//     CFdtVariant::WriteToStream   VT_ARRAY|VT_UI1 as text record of its hex text; no other arrays
//     WriteVariantToStream         4 bytes: number of elements (one dimension), then for
//                                      numbers: their bytes
//                                      VT_BSTR: text records
//                                      VT_VARIANT, VT_UNKNOWN, VT_DISPATCH: values, each in this same form

#include "toolkit/include/qoFDT_Variant.h"

// E_INVALIDARG for an array that this form does not know.
HRESULT WriteVariantToStream(IStream* stream, const VARIANT& value);
// As CFdtVariant::ReadFromStream. Arrays nested deeper than 32 fail. After a failure the stream stands where
// the value began.
HRESULT ReadVariantFromStream(IStream* stream, VARIANT* value, std::span<const CLSID> allowedClasses = {});
