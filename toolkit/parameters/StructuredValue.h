#pragma once

#include "platform/platform.h"

// The first value of a byte array that is made of fields: its default, with the values that the structure
// gives for them. The structure is an XML text; what counts in it are the elements
//
//     <Simple bitPosition="8" bitLength="16" type="VT_UI2" initialValue="4660"/>
//
// at any depth. Numbers stand with their least significant byte first. A field that is incomplete, too narrow
// for its value or beyond the end of the array is left out; of two in one place the later one counts.
//
// S_FALSE when the structure gives no values. `value` is unchanged then, after a failure, and for an empty
// array.
HRESULT InitStructuredParameterValue(const VARIANT& defaultValue, BSTR structure, VARIANT* value);
