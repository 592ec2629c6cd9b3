#pragma once

// Values as they lie in a VARIANT's union or in an array, and what copying and freeing them takes.

#include "platform/automation/variant.h"

enum class RawKind { Plain, Text, Object, Variant };

struct RawType {
    VARTYPE type;
    USHORT size;  // bytes of an array element
    RawKind kind;
};

// Null for a type that neither an array nor a VARIANT can hold.
const RawType* FindRawType(VARTYPE type);

// target holds nothing before. An interface gets a reference.
HRESULT CopyRawValue(const RawType& type, void* target, const void* source);

// Frees what the value holds. Fails only for an array that somebody still accesses; the value stays then.
HRESULT FreeRawValue(const RawType& type, void* value);

// All members of a VARIANT's union start at the same address.
inline void* RawValueOf(VARIANT* value) {
    return &value->llVal;
}
inline const void* RawValueOf(const VARIANT* value) {
    return &value->llVal;
}
