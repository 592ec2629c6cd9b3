#pragma once

// What an object knows about its parameters: one record each, ordered by id.
//
// A reference parameter (VALTYPE_REFERENCE) stands for another one, its target: its value is the target's id.
// Whoever reads its value, limits, unit, status and the like gets the target's, and writing them changes the
// target; its name, ids, description and texts are its own. References to references are followed.

#include <array>
#include <memory>
#include <vector>

#include "toolkit/parameters/SharedValue.h"

struct IqoFdtParameterHandler4;

inline constexpr DWORD NO_PARAMETER = 0xFFFFFFFF;

// How a value is to be read (ParInfo::m_wValueType).
enum ParamValueType : USHORT {
    VALTYPE_DEFAULT = 0,
    VALTYPE_ENUMERATION = 1,     // one of the entries of the enumeration list
    VALTYPE_BITENUMERATION = 2,  // a set of bits, each named by an entry
    VALTYPE_PACKED_ASCII = 4,
    VALTYPE_COBID = 8,
    VALTYPE_REFERENCE = 16,
};

// Bits of ParInfo::m_dwStatus. Other bits are carried along.
enum ParamStatus : DWORD {
    PS_MODIFIABLE = 0x1,
    PS_MODIFIED = 0x2,     // differs from the device and is still to be written
    PS_INVALID = 0x4,      // the value breaks the limits, or the definition was faulty
    PS_LOCKED = 0x8,       // the data set has none: left out of documents
    PS_READABLE = 0x10,    // from the device
    PS_WRITABLE = 0x20,    // to the device
    PS_TRANSFER = 0x40,    // part of a whole upload or download
    PS_CHANGED = 0x100,    // since the data set was last stored
    PS_NOT_READ = 0x400,   // from the device, since the parameter was added
    PS_NOT_TOLD = 0x1000,  // by any device, person or document; the stored value is nobody's until it is set
};

// The columns of a record, as bits of a mask.
enum ParamAttribute : DWORD {
    PA_KIND = 0x1,
    PA_ADDRESS = 0x2,
    PA_NAME = 0x4,
    PA_NAME_RESOURCE = 0x8,
    PA_DATA_TYPE = 0x10,
    PA_MINIMUM = 0x20,
    PA_MAXIMUM = 0x40,
    PA_VALUE = 0x80,
    PA_DEFAULT = 0x100,
    PA_DATA_SET = 0x200,
    PA_USER_LEVEL = 0x400,
    PA_AUX2 = 0x800,
    PA_VARIABLE_PATH = 0x1000,
    PA_ACCESS = 0x2000,
    PA_STATUS = 0x4000,
    PA_DESCRIPTION = 0x8000,
    PA_ENUM_RANGE = 0x10000,
    PA_VALUE_TYPE = 0x20000,
    PA_UNIT = 0x40000,
    PA_RELATIONS = 0x80000,
    PA_STRING_ID = 0x100000,
    PA_DISPLAY_VALUE = 0x200000,
    PA_TYPE_INFORMATION = 0x400000,
    PA_PRIVATE_PROPERTIES = 0x800000,
    PA_TRANSLATION = 0x1000000,
    PA_CURRENT = 0x2000000,

    PA_ALL = 0x7FFFFFFF,
    PA_EXISTS = 0x80000000,  // no column: whether there is such a parameter
};

// When a record's action runs.
enum ParamActionKind : DWORD {
    ACTION_BEFORE_READ = 1,
    ACTION_AFTER_READ,
    ACTION_BEFORE_WRITE,
    ACTION_AFTER_WRITE,
    ACTION_BEFORE_SET,
    ACTION_AFTER_SET,
};
using ParamAction = HRESULT (*)(IqoFdtParameterHandler4* handler, DWORD id);

struct ParLimits {
    CComVariant minimum, maximum;  // equal: none
};

// One parameter. Copies are cheap (SharedValue.h).
struct ParInfo {
    ParamAction& Action(ParamActionKind kind) { return m_actions[kind - 1]; }

    DWORD m_dwKind = 0;  // 1: a value of the device, 0: the DTM's own
    DWORD m_dwId = NO_PARAMETER;
    SharedText m_bsStrId;
    SharedValue m_vAddress;  // VT_BSTR with the AddressInformation of a device parameter
    SharedText m_bsName;
    DWORD m_dwNameResId = 0;
    SharedText m_bsDescription;
    VARTYPE m_vtDataType = VT_EMPTY;  // of all values and limits
    USHORT m_wValueType = VALTYPE_DEFAULT;
    SharedValue m_vMinValue;  // of texts and byte arrays the length
    SharedValue m_vMaxValue;
    SharedValue m_vDefaultValue;
    SharedValue m_vValue;         // stored
    SharedValue m_vDisplayValue;  // shown by the pages, read from the device
    BOOL m_bCurrent = FALSE;      // the display value was read or entered since the device was connected
    SharedValue m_vEnumRange;     // VT_ARRAY|VT_BSTR of "0;off"
    BOOL m_bDataSet = TRUE;       // stored, audited, and a change makes the data set modified
    DWORD m_dwStatus = PS_MODIFIABLE | PS_READABLE | PS_WRITABLE | PS_TRANSFER;
    DWORD m_dwAux1 = 1;  // the least user level that may change it
    DWORD m_dwAux2 = 0;
    SharedText m_bsVariablePath;
    DWORD m_dwAccess = 0;
    SharedValue m_vUnit;  // a text, or the id of the parameter with the unit's code
    SharedValue m_vRelations;
    std::array<ParamAction, 6> m_actions{};
    DWORD m_dwAux3 = 0;  // kinds of a data-access item
    SharedValue m_vTypeInformation;
    SharedValue m_vPrivateProperties;
    SharedValue m_vTranslation;
};

// The columns that a reference takes from its target.
DWORD ColumnsOfTarget();
// Copies the columns of the mask.
void CopyAttributes(ParInfo* to, const ParInfo& from, DWORD mask);
// One column as a value; E_FAIL unless the attribute is exactly one column.
HRESULT ReadAttribute(const ParInfo& info, DWORD attribute, VARIANT* value);
// The reverse. Texts take VT_BSTR, or VT_EMPTY and VT_NULL for null, else DISP_E_TYPEMISMATCH; a number is
// taken as it stands, without conversion. E_FAIL for the data type, which cannot be written.
HRESULT WriteAttribute(ParInfo* info, DWORD attribute, const VARIANT& value);

// Unless said otherwise: E_INVALIDARG, and nothing changed, for a null out pointer or an id that the
// collection or a reference does not find. Values are stored as given, without check or conversion.
class CParamCollection {
public:
    // S_OK, and no change, for an id that is there already. Device parameters get PS_NOT_READ.
    HRESULT AddParameter(ParInfo info);
    HRESULT DeleteParameter(DWORD id);
    HRESULT Clear();
    HRESULT Count(LONG* count) const;

    // Copies in which a reference shows what it takes from its target, here also the name.
    HRESULT Item(LONG index, ParInfo* info) const;
    HRESULT GetItemById(DWORD id, ParInfo* info) const;

    LONG GetIndexById(DWORD id) const;  // -1 when absent
    bool Exists(DWORD id) const { return Find(id) != nullptr; }
    // The parameter with this text id, exactly so written; of several the one with the lowest id.
    // NO_PARAMETER when there is none.
    DWORD GetIdByStringId(std::u16string_view stringId);

    HRESULT GetParamValue(DWORD id, VARIANT* value) const;
    HRESULT SetParamValue(DWORD id, const VARIANT& value);
    HRESULT GetParamAttributes(DWORD id, DWORD mask, ParInfo* info) const;
    HRESULT SetParamAttributes(DWORD id, DWORD mask, const ParInfo& info);

    // Runs the record's action; S_FALSE when it has none of this kind.
    HRESULT GetParamCallback(DWORD id, DWORD kind, IqoFdtParameterHandler4* handler) const;

    // In place, for reading at once: valid until anything else is called. A reference shows its own columns.
    const ParInfo* Find(DWORD id) const;
    const ParInfo* At(LONG index) const;
    // The record that the column is taken from: the target for most columns of a reference.
    const ParInfo* FindHolder(DWORD id, DWORD attribute) const;

private:
    struct Entry {
        DWORD id;
        std::unique_ptr<ParInfo> info;
    };

    std::vector<Entry>::const_iterator LowerBound(DWORD id) const;
    const ParInfo* TargetOf(const ParInfo& info) const;
    HRESULT Resolve(const ParInfo* info, ParInfo* copy) const;

    std::vector<Entry> m_entries;  // by id
    // By text id, then id; empty when it has to be built again.
    std::vector<const ParInfo*> m_byStringId;
};
