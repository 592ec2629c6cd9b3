#pragma once

// Numbers that follow the unit in which they are measured.

#include <string_view>
#include <vector>

#include "toolkit/include/DeviceTables.h"
#include "toolkit/include/interfaces/Parameters.h"

// The targets of the unit relation in "relation(9,284,3,286,9,294)": 284 and 294.
std::vector<DWORD> ParseRelationIds(std::u16string_view text);
// Of the parameter that holds the unit's code; empty when it holds none.
std::vector<DWORD> MeasuredIn(IqoFdtParameterInfo* dtm, DWORD unitId);

// From one unit code to the other. True also when there is nothing to convert.
bool ConvertMeasuredValue(const tables::DeviceTables& tables, DWORD id, LONG from, LONG to,
                          CComVariant* value);
// All that are measured in the unit, as they are stored (PA_VALUE) or shown (PA_DISPLAY_VALUE). Without
// notices: those of the unit itself make the pages show both anew.
void ConvertMeasuredValues(const tables::DeviceTables& tables, IqoFdtParameterInfo* dtm, DWORD unitId,
                           LONG from, LONG to, DWORD attribute);
