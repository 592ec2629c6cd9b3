#pragma once

// VARIANT, the one container for values that cross interfaces, and its conversions.

#include "platform/automation/bstr.h"

struct IUnknown;
struct IDispatch;
struct SAFEARRAY;
struct VARIANT;

using VARTYPE = USHORT;
using DATE = double;  // days since 1899-12-30, the time of day as fraction

enum VARENUM : VARTYPE {
    VT_EMPTY = 0,
    VT_NULL = 1,
    VT_I2 = 2,
    VT_I4 = 3,
    VT_R4 = 4,
    VT_R8 = 5,
    VT_CY = 6,
    VT_DATE = 7,
    VT_BSTR = 8,
    VT_DISPATCH = 9,
    VT_ERROR = 10,
    VT_BOOL = 11,
    VT_VARIANT = 12,
    VT_UNKNOWN = 13,
    VT_DECIMAL = 14,
    VT_I1 = 16,
    VT_UI1 = 17,
    VT_UI2 = 18,
    VT_UI4 = 19,
    VT_I8 = 20,
    VT_UI8 = 21,
    VT_INT = 22,
    VT_UINT = 23,
    // Known by name only; no VARIANT here holds them.
    VT_VOID = 24,
    VT_HRESULT = 25,
    VT_SAFEARRAY = 27,
    VT_USERDEFINED = 29,
    VT_LPSTR = 30,
    VT_LPWSTR = 31,
    VT_RECORD = 36,
    VT_FILETIME = 64,
    VT_BLOB = 65,
    VT_STREAM = 66,
    VT_STORAGE = 67,
    VT_STREAMED_OBJECT = 68,
    VT_BLOB_OBJECT = 70,
    VT_CF = 71,
    VT_CLSID = 72,
    // Flags beside the type
    VT_VECTOR = 0x1000,
    VT_ARRAY = 0x2000,
    VT_BYREF = 0x4000,
    VT_RESERVED = 0x8000,
    VT_TYPEMASK = 0x0FFF,
};

// Currency: the value times 10000.
struct CY {
    LONGLONG int64;
};

// Value = (sign ? -1 : 1) * (Hi32 * 2^64 + Lo64) / 10^scale, scale 0 to 28.
struct DECIMAL {
    static constexpr BYTE negative = 0x80;

    USHORT wReserved;
    BYTE scale;
    BYTE sign;  // 0 or DECIMAL::negative
    ULONG Hi32;
    ULONGLONG Lo64;
};

// A plain structure, so that it can stand in an argument list by value; the caller keeps ownership then.
// CComVariant owns one.
struct VARIANT {
    VARTYPE vt;
    WORD wReserved1;
    WORD wReserved2;
    WORD wReserved3;
    union {
        CHAR cVal;
        BYTE bVal;
        SHORT iVal;
        USHORT uiVal;
        LONG lVal;
        ULONG ulVal;
        LONGLONG llVal;
        ULONGLONG ullVal;
        INT intVal;
        UINT uintVal;
        float fltVal;
        double dblVal;
        VARIANT_BOOL boolVal;
        SCODE scode;
        CY cyVal;
        DATE date;
        DECIMAL decVal;
        BSTR bstrVal;
        IUnknown* punkVal;
        IDispatch* pdispVal;
        SAFEARRAY* parray;
        IUnknown** ppunkVal;
        void* byref;
    };
};

PLATFORM_API void VariantInit(VARIANT* value);

// Frees what the value holds and leaves VT_EMPTY; a type that no VARIANT holds is DISP_E_BADVARTYPE and
// stays as it is. BYREF values are not owned.
PLATFORM_API HRESULT VariantClear(VARIANT* value);

// A deep copy; interfaces get a reference. target must hold a value, VT_EMPTY at least, which is freed; it
// may be the source. On failure it is unchanged.
PLATFORM_API HRESULT VariantCopy(VARIANT* target, const VARIANT* source);

// Flags of the conversions
inline constexpr USHORT VARIANT_NOVALUEPROP = 0x01;
inline constexpr USHORT VARIANT_ALPHABOOL = 0x02;  // BOOL as text "True"/"False" instead of "-1"/"0"
inline constexpr USHORT VARIANT_NOUSEROVERRIDE = 0x04;

// Converts source to type. target may be the source; on failure it is unchanged. Without LCID the user's
// default locale counts. DISP_E_TYPEMISMATCH: no such conversion or an unreadable text; DISP_E_OVERFLOW: out
// of the type's range.
PLATFORM_API HRESULT VariantChangeType(VARIANT* target, const VARIANT* source, USHORT flags, VARTYPE type);
PLATFORM_API HRESULT VariantChangeTypeEx(VARIANT* target, const VARIANT* source, LCID locale, USHORT flags,
                                         VARTYPE type);

// The same conversion for plain values without a VARIANT around them, as array elements are; stands for the
// platform's VarI4FromR8 and its kin. source and target point to a value of their type (a BSTR* for a text,
// a VARIANT* for VT_VARIANT). The caller frees a converted text; what target held before is overwritten.
PLATFORM_API HRESULT ConvertRawValue(const void* source, void* target, VARTYPE sourceType, VARTYPE targetType,
                                     LCID locale, USHORT flags);

// Answers of the comparisons; a failure code where the values cannot be compared.
inline constexpr HRESULT VARCMP_LT = 0;
inline constexpr HRESULT VARCMP_EQ = 1;
inline constexpr HRESULT VARCMP_GT = 2;
inline constexpr HRESULT VARCMP_NULL = 3;

// Texts are compared by character code, so upper and lower case differ. Null equals "".
PLATFORM_API HRESULT VarCmp(const VARIANT* left, const VARIANT* right, LCID locale, ULONG flags);
PLATFORM_API HRESULT VarBstrCmp(BSTR left, BSTR right, LCID locale, ULONG flags);
