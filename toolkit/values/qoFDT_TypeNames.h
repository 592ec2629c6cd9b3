#pragma once

// Names and sizes of value types.

#include "platform/platform.h"

// "VT_I4 | VT_ARRAY"; "Unknown (69)" for a number without name.
void VarTypeToString(VARTYPE type, BSTR* name);

// The reverse: finds the names anywhere in the text, VT_EMPTY when there is none.
void StringToVarType(const OLECHAR* name, VARTYPE* type);

// The FDT data type of a value: "int", "unsigned", "byte", "float", "double"; "hexString" with S_FALSE for
// any other type; E_FAIL for VT_EMPTY.
HRESULT GetFdtTypeNameForVariantType(VARTYPE type, BSTR* name);

// The value type of an FDT data type ("int" gives VT_I4); false for an unknown name. Upper and lower case
// differ.
bool FdtDataTypeToVarType(const OLECHAR* name, VARTYPE* type);

// Bits of one value on the device: 48 for a VT_DATE. E_FAIL for a type without fixed size.
HRESULT GetVarTypeSize(VARTYPE type, DWORD* bits);

// Bits of a value by the IEC 61131 name of its type ("INT" gives 16, "STRING" the longest one); S_FALSE for
// an unknown name. Upper and lower case differ.
HRESULT GetBitLenForIecType(const OLECHAR* name, DWORD* bits);
