#pragma once

// The parameters of device tables as records.

#include "toolkit/include/DeviceDescription.h"
#include "toolkit/parameters/ParamDictionary.h"

// Made once per process and copied into every DTM object.
//
// sideEffects: what runs the side effects of each moment (index: ParamActionKind - 1). Parameters that have
// some get it as their action.
ParamDictionary BuildParameterDictionary(const DeviceDescription& device,
                                         const std::array<ParamAction, 6>& sideEffects);

// The enumeration list of a parameter: texts like "0;off".
CComVariant MakeChoiceList(const tables::Choices& choices);
