#pragma once

#include "platform/platform.h"

// Converts a value between two HART unit codes of one kind (pressure, temperature, volume, length, mass,
// density). Equal codes convert always. E_FAIL for any other pair; result is then the value as it was.
HRESULT ConvertUnit(DWORD sourceCode, DWORD targetCode, double value, double* result);
// Whether it measures one of them.
bool IsKnownUnit(DWORD code);
