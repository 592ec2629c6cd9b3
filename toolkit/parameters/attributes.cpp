// The columns of a parameter record. Everything that reads or writes single columns walks this table.

#include <bit>
#include <variant>

#include "toolkit/parameters/ParamCollection.h"

namespace {

using Member = std::variant<DWORD ParInfo::*, USHORT ParInfo::*, BOOL ParInfo::*, SharedText ParInfo::*,
                            SharedValue ParInfo::*>;

struct Column {
    DWORD attribute;
    Member member;
    enum { Own, OfTarget } source = Own;  // where a reference takes it from
};

// The position is the number of the attribute's bit.
constexpr Column columns[] = {
    {PA_KIND, &ParInfo::m_dwKind},
    {PA_ADDRESS, &ParInfo::m_vAddress},
    {PA_NAME, &ParInfo::m_bsName},
    {PA_NAME_RESOURCE, &ParInfo::m_dwNameResId},
    {PA_DATA_TYPE, &ParInfo::m_vtDataType, Column::OfTarget},
    {PA_MINIMUM, &ParInfo::m_vMinValue, Column::OfTarget},
    {PA_MAXIMUM, &ParInfo::m_vMaxValue, Column::OfTarget},
    {PA_VALUE, &ParInfo::m_vValue, Column::OfTarget},
    {PA_DEFAULT, &ParInfo::m_vDefaultValue, Column::OfTarget},
    {PA_DATA_SET, &ParInfo::m_bDataSet},
    {PA_USER_LEVEL, &ParInfo::m_dwAux1},
    {PA_AUX2, &ParInfo::m_dwAux2},
    {PA_VARIABLE_PATH, &ParInfo::m_bsVariablePath},
    {PA_ACCESS, &ParInfo::m_dwAccess},
    {PA_STATUS, &ParInfo::m_dwStatus, Column::OfTarget},
    {PA_DESCRIPTION, &ParInfo::m_bsDescription},
    {PA_ENUM_RANGE, &ParInfo::m_vEnumRange, Column::OfTarget},
    {PA_VALUE_TYPE, &ParInfo::m_wValueType, Column::OfTarget},
    {PA_UNIT, &ParInfo::m_vUnit, Column::OfTarget},
    {PA_RELATIONS, &ParInfo::m_vRelations, Column::OfTarget},
    {PA_STRING_ID, &ParInfo::m_bsStrId},
    {PA_DISPLAY_VALUE, &ParInfo::m_vDisplayValue, Column::OfTarget},
    {PA_TYPE_INFORMATION, &ParInfo::m_vTypeInformation},
    {PA_PRIVATE_PROPERTIES, &ParInfo::m_vPrivateProperties},
    {PA_TRANSLATION, &ParInfo::m_vTranslation},
    {PA_CURRENT, &ParInfo::m_bCurrent, Column::OfTarget},
};
constexpr DWORD allColumns = (1u << std::size(columns)) - 1;

constexpr bool InBitOrder() {
    for (std::size_t i = 0; i < std::size(columns); ++i) {
        if (columns[i].attribute != 1u << i) return false;
    }
    return true;
}
static_assert(InBitOrder());

template <class... Cases>
struct Overloaded : Cases... {
    using Cases::operator()...;
};
template <class... Cases>
Overloaded(Cases...) -> Overloaded<Cases...>;  // clang 14 does not find out by itself

// The number that the value's own bytes hold, whatever it means.
DWORD NumberIn(const VARIANT& value) {
    switch (value.vt) {
        case VT_EMPTY:
        case VT_NULL:
            return 0;
        case VT_I1:
        case VT_UI1:
            return value.bVal;
        case VT_I2:
        case VT_UI2:
        case VT_BOOL:
            return value.uiVal;
        default:
            return value.ulVal;
    }
}

}  // namespace

DWORD ColumnsOfTarget() {
    static constexpr DWORD mask = [] {
        DWORD bits = 0;
        for (const Column& column : columns) {
            if (column.source == Column::OfTarget) bits |= column.attribute;
        }
        return bits;
    }();
    return mask;
}

void CopyAttributes(ParInfo* to, const ParInfo& from, DWORD mask) {
    for (DWORD left = mask & allColumns; left; left &= left - 1) {
        std::visit([&](auto member) { to->*member = from.*member; }, columns[std::countr_zero(left)].member);
    }
}

HRESULT ReadAttribute(const ParInfo& info, DWORD attribute, VARIANT* value) {
    if (!std::has_single_bit(attribute) || !(attribute & allColumns)) return E_FAIL;
    CComVariant result;
    std::visit(Overloaded{
                   [&](SharedText ParInfo::*member) { result = CComVariant((info.*member).Get()); },
                   [&](SharedValue ParInfo::*member) { result = CComVariant(info.*member); },
                   [&](BOOL ParInfo::*member) { result = CComVariant((info.*member) != FALSE); },
                   [&](auto member) { result = CComVariant(info.*member); },
               },
               columns[std::countr_zero(attribute)].member);
    return result.Detach(value);
}

HRESULT WriteAttribute(ParInfo* info, DWORD attribute, const VARIANT& value) {
    if (!std::has_single_bit(attribute) || !(attribute & allColumns) || attribute == PA_DATA_TYPE)
        return E_FAIL;
    return std::visit(Overloaded{
                          [&](SharedText ParInfo::*member) {
                              if (value.vt != VT_BSTR && value.vt != VT_EMPTY && value.vt != VT_NULL)
                                  return DISP_E_TYPEMISMATCH;
                              const bool isText = value.vt == VT_BSTR && value.bstrVal;
                              info->*member = isText ? CComBSTR(ViewOf(value.bstrVal)) : CComBSTR();
                              return S_OK;
                          },
                          [&](SharedValue ParInfo::*member) {
                              info->*member = value;
                              return S_OK;
                          },
                          [&](auto member) {
                              using Number = std::remove_reference_t<decltype(info->*member)>;
                              info->*member = static_cast<Number>(NumberIn(value));
                              return S_OK;
                          },
                      },
                      columns[std::countr_zero(attribute)].member);
}
