#pragma once

// Numbers that follow the unit in which they are measured.

#include <string_view>
#include <vector>

#include "toolkit/include/DeviceTables.h"
#include "toolkit/include/interfaces/Parameters.h"

// The targets of the unit relation in "relation(9,284,3,286,9,294)": 284 and 294.
std::vector<DWORD> ParseRelationIds(std::u16string_view text);
std::u16string UnitRelation(const std::vector<DWORD>& targets);  // and back
// Whose unit is the parameter's code; empty when it holds no unit. More than its unit relation names, which
// are those that pages hear of.
std::vector<DWORD> MeasuredIn(IqoFdtParameterInfo* dtm, DWORD unitId);
// The parameter with the code of this one's unit; 0 when the unit is a text, or there is none.
DWORD UnitOf(IqoFdtParameterInfo* dtm, DWORD id);

// Displays that keep older values hear that these were measured in another unit.
void SignalUnit(const tables::DeviceTables& tables, IqoFdtParameterHandler4* dtm, DWORD unitId);

// From one unit code to the other. True also when there is nothing to convert.
bool ConvertMeasuredValue(const tables::DeviceTables& tables, DWORD id, LONG from, LONG to,
                          CComVariant* value);
// From the unit that is shown, which is the device's, into that of the data set, in which values are checked.
bool ConvertToStoredUnit(const tables::DeviceTables& tables, IqoFdtParameterInfo* dtm, DWORD id,
                         CComVariant* value);
bool ConvertToShownUnit(const tables::DeviceTables& tables, IqoFdtParameterInfo* dtm, DWORD id,
                        CComVariant* value);  // and back
// All that are measured in the unit, as they are stored (PA_VALUE) or shown (PA_DISPLAY_VALUE). Without
// notices: those of the unit itself make the pages show both anew.
void ConvertMeasuredValues(const tables::DeviceTables& tables, IqoFdtParameterInfo* dtm, DWORD unitId,
                           LONG from, LONG to, DWORD attribute);
