#pragma once

// Engineering units by their HART codes, as far as the simulated devices measure in them.

#include "platform/automation/types.h"

namespace transmitters {

// False for unknown codes and for units of different quantities.
bool SameKind(BYTE unit, BYTE other);

// To and from bar, degrees Celsius, metres, litres, kilograms and kilograms per litre; units without a row
// stay as they are.
double ToBase(BYTE unit, double value);
double FromBase(BYTE unit, double value);

}  // namespace transmitters
