/*
 * Answers questions about value types from constant tables by linear search. One pair of tables
 * translates between a VARTYPE and its VT_ name in both directions, with flags kept apart from the
 * base type. The FDT names use one table for each direction, and these are not inverse: VT_I2 goes
 * out as "int", which comes back as VT_I4. Sizes come from the table of fixed types, or by IEC
 * name from a list of its own.
 */
#include "toolkit/values/qoFDT_TypeNames.h"

#include <string>
#include <string_view>

namespace {

struct TypeName {
    VARTYPE type;
    std::u16string_view name;
};

// In the order in which StringToVarType looks for them.
constexpr TypeName kTypeNames[] = {
    {VT_EMPTY, u"VT_EMPTY"},
    {VT_NULL, u"VT_NULL"},
    {VT_I2, u"VT_I2"},
    {VT_I4, u"VT_I4"},
    {VT_I8, u"VT_I8"},
    {VT_UI2, u"VT_UI2"},
    {VT_UI4, u"VT_UI4"},
    {VT_UI8, u"VT_UI8"},
    {VT_R4, u"VT_R4"},
    {VT_R8, u"VT_R8"},
    {VT_CY, u"VT_CY"},
    {VT_DATE, u"VT_DATE"},
    {VT_BSTR, u"VT_BSTR"},
    {VT_ERROR, u"VT_ERROR"},
    {VT_BOOL, u"VT_BOOL"},
    {VT_VARIANT, u"VT_VARIANT"},
    {VT_DECIMAL, u"VT_DECIMAL"},
    {VT_I1, u"VT_I1"},
    {VT_UI1, u"VT_UI1"},
    {VT_INT, u"VT_INT"},
    {VT_UINT, u"VT_UINT"},
    {VT_VOID, u"VT_VOID"},
    {VT_SAFEARRAY, u"VT_SAFEARRAY"},
    {VT_USERDEFINED, u"VT_USERDEFINED"},
    {VT_LPSTR, u"VT_LPSTR"},
    {VT_LPWSTR, u"VT_LPWSTR"},
    {VT_RECORD, u"VT_RECORD"},
    {VT_FILETIME, u"VT_FILETIME"},
    {VT_BLOB, u"VT_BLOB"},
    {VT_STREAM, u"VT_STREAM"},
    {VT_STORAGE, u"VT_STORAGE"},
    {VT_STREAMED_OBJECT, u"VT_STREAMED_OBJECT"},
    {VT_BLOB_OBJECT, u"VT_BLOB_OBJECT"},
    {VT_CF, u"VT_CF"},
    {VT_CLSID, u"VT_CLSID"},
};

// Bits that are added to a base type. Unlike the base names, several of them can apply at once.
constexpr TypeName kFlagNames[] = {
    {VT_VECTOR, u"VT_VECTOR"},
    {VT_ARRAY, u"VT_ARRAY"},
    {VT_RESERVED, u"VT_RESERVED"},
};

// What an FDT data type is read as.
constexpr TypeName kFdtTypes[] = {
    {VT_UI1, u"byte"},  {VT_I4, u"int"},           {VT_UI4, u"unsigned"}, {VT_R4, u"float"},
    {VT_R8, u"double"}, {VT_DATE, u"dateAndTime"}, {VT_BSTR, u"ascii"},   {VT_ARRAY | VT_UI1, u"hexString"},
};

struct FixedType {
    VARTYPE type;
    DWORD bits;
    const OLECHAR* fdtType;  // null: written as hexString
};

// A type without a row, such as VT_BSTR, has no fixed size: GetVarTypeSize fails for it, and its
// FDT name is hexString.
constexpr FixedType kFixedTypes[] = {
    {VT_I1, 8, u"int"},        {VT_UI1, 8, u"byte"},
    {VT_I2, 16, u"int"},       {VT_UI2, 16, u"unsigned"},
    {VT_BOOL, 16, nullptr},    {VT_I4, 32, u"int"},
    {VT_UI4, 32, u"unsigned"}, {VT_INT, 32, nullptr},
    {VT_UINT, 32, nullptr},    {VT_R4, 32, u"float"},
    {VT_HRESULT, 32, nullptr}, {VT_DATE, 48, nullptr},  // the device's form, not the 64 bits of a DATE
    {VT_I8, 64, nullptr},      {VT_UI8, 64, nullptr},
    {VT_R8, 64, u"double"},    {VT_DECIMAL, 96, nullptr},
};

// Compares the whole number with its flags, so VT_ARRAY | VT_UI1 does not find the row of VT_UI1.
// The row is in a constant table and stays valid.
const FixedType* FindFixedType(VARTYPE type) {
    for (const FixedType& row : kFixedTypes) {
        if (row.type == type) return &row;
    }
    return nullptr;
}

}  // namespace

void VarTypeToString(VARTYPE type, BSTR* name) {
    if (!name) return;
    // Cuts off the flags for the search: VT_ARRAY | VT_I4 is 0x2003, its base is 3, and the result
    // is "VT_I4 | VT_ARRAY".
    const int base = type & VT_TYPEMASK;
    std::u16string text;
    for (const TypeName& row : kTypeNames) {
        if (row.type == base) text = row.name;
    }
    // Still empty means that no row matched, as each row has a name.
    if (text.empty()) text = FormatText(u"Unknown (%d)", base);
    for (const TypeName& flag : kFlagNames) {
        if (type & flag.type) text.append(u" | ").append(flag.name);
    }
    *name = CComBSTR(text).Detach();
}

void StringToVarType(const OLECHAR* name, VARTYPE* type) {
    if (!type) return;
    // A null name is searched like an empty text and gives VT_EMPTY.
    const std::u16string_view text = name ? name : u"";
    int found = VT_EMPTY;
    for (const TypeName& row : kTypeNames) {
        if (text.find(row.name) == text.npos) continue;
        found = row.type;
        // The first row of the table wins, not the first name in the text: "VT_I4 VT_I2" gives
        // VT_I2.
        break;
    }
    for (const TypeName& flag : kFlagNames) {
        // Flags are searched on their own, so their place in the text does not matter, and a flag
        // without a base name is added to VT_EMPTY.
        if (text.find(flag.name) != text.npos) found |= flag.type;
    }
    *type = static_cast<VARTYPE>(found);
}

HRESULT GetFdtTypeNameForVariantType(VARTYPE type, BSTR* name) {
    if (!name) return E_INVALIDARG;
    *name = nullptr;
    if (type == VT_EMPTY) return E_FAIL;
    const FixedType* row = FindFixedType(type);
    // Two cases lead to hexString: a type without a row, such as VT_BSTR, and a row without a
    // name, such as VT_BOOL.
    const bool hasName = row && row->fdtType;
    *name = CComBSTR(hasName ? row->fdtType : u"hexString").Detach();
    return hasName ? S_OK : S_FALSE;
}

bool FdtDataTypeToVarType(const OLECHAR* name, VARTYPE* type) {
    if (!name || !type) return false;
    for (const TypeName& row : kFdtTypes) {
        // Compares the characters, not the pointers, because row.name is a string_view. The whole
        // name must match; without a match type keeps its old value.
        if (row.name != name) continue;
        *type = row.type;
        return true;
    }
    return false;
}

HRESULT GetVarTypeSize(VARTYPE type, DWORD* bits) {
    if (!bits) return E_INVALIDARG;
    const FixedType* row = FindFixedType(type);
    // bits is left as it was, so the caller must look at the result before using it.
    if (!row) return E_FAIL;
    *bits = row->bits;
    return S_OK;
}

HRESULT GetBitLenForIecType(const OLECHAR* name, DWORD* bits) {
    constexpr struct {
        std::u16string_view name;
        DWORD bits;
    } kIecTypes[] = {
        {u"BOOL", 1},       {u"BITSTRING", 1},   {u"BYTE", 8},        {u"CHAR", 8},
        {u"WORD", 16},      {u"DWORD", 32},      {u"LWORD", 64},      {u"SINT", 8},
        {u"LREAL", 64},     {u"INT", 16},        {u"INTEGER24", 24},  {u"DINT", 32},
        {u"INTEGER40", 40}, {u"INTEGER48", 48},  {u"INTEGER56", 56},  {u"LINT", 64},
        {u"USINT", 8},      {u"STRING", 2040},   {u"UINT", 16},       {u"UNSIGNED24", 24},
        {u"UDINT", 32},     {u"UNSIGNED40", 40}, {u"UNSIGNED48", 48}, {u"UNSIGNED56", 56},
        {u"ULINT", 64},     {u"REAL", 32},       {u"WSTRING", 4080},
    };
    if (!bits) return E_INVALIDARG;
    for (const auto& type : kIecTypes) {
        // A null name matches nothing and ends like an unknown one.
        if (!name || type.name != name) continue;
        *bits = type.bits;
        return S_OK;
    }
    // S_FALSE passes SUCCEEDED although bits was not set, so callers have to compare with S_OK.
    return S_FALSE;
}
