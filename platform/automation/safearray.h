#pragma once

// Arrays that know their bounds and element type. Only the functions here look inside.

#include "platform/automation/variant.h"

struct SAFEARRAYBOUND {
    ULONG cElements;
    LONG lLbound;
};

// A new array of zeros (VT_EMPTY for VT_VARIANT), which the caller destroys; null for a type that no array
// can hold, for no dimension, or when memory runs out. 0 elements are allowed.
PLATFORM_API SAFEARRAY* SafeArrayCreate(VARTYPE type, UINT dimensions, const SAFEARRAYBOUND* bounds);
PLATFORM_API SAFEARRAY* SafeArrayCreateVector(VARTYPE type, LONG lowerBound, ULONG elements);

// Both work on the elements too. A null array is S_OK, an accessed one DISP_E_ARRAYISLOCKED.
PLATFORM_API HRESULT SafeArrayDestroy(SAFEARRAY* array);
PLATFORM_API HRESULT SafeArrayCopy(const SAFEARRAY* array, SAFEARRAY** copy);

PLATFORM_API UINT SafeArrayGetDim(const SAFEARRAY* array);       // 0 for null
PLATFORM_API UINT SafeArrayGetElemsize(const SAFEARRAY* array);  // bytes, 0 for null
PLATFORM_API HRESULT SafeArrayGetVartype(const SAFEARRAY* array, VARTYPE* type);
// dimension counts from 1, else DISP_E_BADINDEX. Without elements the upper bound is the lower minus 1.
PLATFORM_API HRESULT SafeArrayGetLBound(const SAFEARRAY* array, UINT dimension, LONG* bound);
PLATFORM_API HRESULT SafeArrayGetUBound(const SAFEARRAY* array, UINT dimension, LONG* bound);

// indices: one number for each dimension; outside the bounds DISP_E_BADINDEX. Get hands out a copy that the
// caller frees and overwrites what value points to. Put takes a copy; a BSTR or an interface pointer is
// passed itself, anything else by address.
PLATFORM_API HRESULT SafeArrayGetElement(const SAFEARRAY* array, const LONG* indices, void* value);
PLATFORM_API HRESULT SafeArrayPutElement(SAFEARRAY* array, const LONG* indices, const void* value);

// The elements in place, the first dimension changing fastest; until SafeArrayUnaccessData the array can
// neither be destroyed nor resized.
PLATFORM_API HRESULT SafeArrayAccessData(SAFEARRAY* array, void** data);
PLATFORM_API HRESULT SafeArrayUnaccessData(SAFEARRAY* array);

// Gives the last dimension as many elements as the bound says; its lower bound stays as it is. Elements keep
// their position, new ones are zero, dropped ones freed.
PLATFORM_API HRESULT SafeArrayRedim(SAFEARRAY* array, const SAFEARRAYBOUND* bound);
