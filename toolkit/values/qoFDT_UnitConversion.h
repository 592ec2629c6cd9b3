#pragma once

#include "platform/platform.h"

// Converts a value between two HART unit codes of one kind (pressure, temperature, volume, length, mass,
// density). Equal codes convert always. E_FAIL for any other pair; result is then the value as it was.
HRESULT ConvertUnit(DWORD sourceCode, DWORD targetCode, double value, double* result);
// A float stands for all numbers that are rounded to it. Of those that it may be in the other unit, the one
// with the fewest digits is meant: 0.6 bar are 60000 Pa, not 60000.0039, and these are 0.6 bar again.
HRESULT ConvertUnit(DWORD sourceCode, DWORD targetCode, float value, float* result,
                    bool isDifference = false);  // of two values: where the units begin does not matter
// Whether it measures one of them.
bool IsKnownUnit(DWORD code);
