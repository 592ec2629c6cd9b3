#pragma once

// Values into other types and into plain text.

#include "platform/platform.h"

// VariantChangeTypeEx and what it lacks: 64-bit numbers to and from DECIMAL, an empty text as 0, hex text
// as VT_ARRAY|VT_UI1 and back, a single value as an array of one, an array as its first element.
// dest may be src; it is unchanged on failure. Without lcid the user's locale counts.
HRESULT FdtVariantChangeType(VARIANT* dest, const VARIANT* src, VARTYPE vt, LCID lcid = 0, USHORT flags = 0);

// -1 for a value that is no number; fractions are rounded.
LONG WholeNumberOf(const VARIANT& value);

// A value as plain text for logs, messages and audit entries; "..." for a type that has none.
void VariantToString(const VARIANT* value, BSTR* text);

// The same in UTF-8. size 0 means 260; a text that does not fit with its zero gives an empty one.
void VariantToAnsiString(const VARIANT* value, char* buffer, DWORD size);
