/*
 * Keeps parameters that are bit fields of a longer parameter, their master, in step with it. Add
 * records the links, and InvokeMemberRefService sends an action down one of two paths: a master is
 * cut up into its servants, or a servant is merged into its masters. Both paths fetch current data
 * from the handler, turn values into bytes, copy bits, and turn the bytes back into a value for
 * StoreAndNotify. The two maps hold the same links, seen from either side, and must agree.
 */
#include "toolkit/parameters/MemberReferences.h"

#include <algorithm>

#include "toolkit/include/qoFDT_Variant.h"
#include "toolkit/include/qoFDT_VariantConversion.h"
#include "toolkit/parameters/qoFDT_ParameterHandlerImpl.h"
#include "toolkit/values/qoFDT_DeviceBytes.h"
#include "toolkit/values/qoFDT_TypeNames.h"

// What one action needs to know of a master, fetched anew each time. bytes is the length to which
// BytesOf fills or cuts its value.
struct MemberReferences::Master {
    CComVariant value;
    CComVariant displayValue;
    VARTYPE type = VT_EMPTY;
    DWORD bytes = 0;
};

struct MemberReferences::Servant {
    CComVariant value;
    VARTYPE type = VT_EMPTY;
    DWORD bitOffset = 0;
    DWORD bits = 0;

    // Rounded up to whole bytes: 12 bits need (12 + 7) / 8 = 2.
    DWORD Bytes() const { return (bits + 7) / 8; }
    // A servant is shorter than its master.
    bool FitsInto(const Master& master) const {
        // In a master of 2 bytes, 8 bits at offset 4 end at 12 and fit; at offset 10 they would
        // end at 18, beyond 16. The sum is taken in 64 bits so that a large offset cannot wrap
        // around.
        return Bytes() < master.bytes && ULONGLONG{bitOffset} + bits <= ULONGLONG{master.bytes} * 8;
    }
};

namespace {

constexpr VARTYPE byteArray = VT_ARRAY | VT_UI1;

HRESULT ToLong(const VARIANT& value, LONG* number) {
    CComVariant converted;
    const HRESULT result = FdtVariantChangeType(&converted, &value, VT_I4);
    if (SUCCEEDED(result)) *number = converted.lVal;
    return result;
}

HRESULT LengthFromLimits(const ParInfo& info, DWORD* bits) {
    LONG minimum = 0, maximum = 0;
    HRESULT result = ToLong(info.m_vMinValue, &minimum);
    if (SUCCEEDED(result)) result = ToLong(info.m_vMaxValue, &maximum);
    if (FAILED(result)) return result;
    // The field in the master has a fixed place and size, so an array of varying length cannot be
    // a servant.
    if (info.m_vtDataType == byteArray && minimum != maximum) return E_UNEXPECTED;
    // For a text the distance between the limits counts: 0 and 16 give 16 characters, 128 bits. It
    // is taken in 64 bits because the difference of two LONGs can overflow.
    const LONGLONG length = info.m_vtDataType == byteArray ? maximum : std::abs(LONGLONG{maximum} - minimum);
    *bits = static_cast<DWORD>(length * 8);
    return S_OK;
}

// The bytes of the value, filled with zeros or cut to the length. S_FALSE when it has none.
HRESULT BytesOf(const VARIANT& value, DWORD length, std::vector<BYTE>* bytes) {
    const HRESULT result = EncodeValue(value, bytes);
    // Has to be asked before resize, which fills an empty vector with zeros.
    const bool isEmpty = bytes->empty();
    bytes->resize(length);
    return SUCCEEDED(result) && isEmpty ? S_FALSE : result;
}

}  // namespace

// Adding the same pair again lists the servant twice but keeps only the last offset.
void MemberReferences::Add(DWORD master, DWORD servant, DWORD bitOffset) {
    m_servantsOfMaster[master].push_back(servant);
    m_MemberRefServantsMap[servant][master] = bitOffset;
}

HRESULT MemberReferences::InvokeMemberRefService(DWORD id, DWORD kind) {
    const bool isMaster = m_servantsOfMaster.contains(id);
    const bool isServant = m_MemberRefServantsMap.contains(id);
    // Links do not chain: a servant cannot be the master of others. A parameter without links
    // gives S_FALSE.
    if (isMaster && isServant) return E_FAIL;
    if (isMaster) return InvokeMemberRefMasterService(id, kind);
    return isServant ? InvokeMemberRefServantService(id, kind) : S_FALSE;
}

HRESULT MemberReferences::RunAllMemberRefServices() {
    if (m_servantsOfMaster.empty()) return S_FALSE;
    // Runs over a copy, so a call that changes the links cannot invalidate the loop. A master that
    // fails does not stop the others.
    for (const auto& entry : std::map(m_servantsOfMaster))
        InvokeMemberRefService(entry.first, ACTION_BEFORE_WRITE);
    return S_OK;
}

HRESULT MemberReferences::InvokeMemberRefMasterService(DWORD id, DWORD kind) {
    if (kind != ACTION_AFTER_READ && kind != ACTION_BEFORE_WRITE && kind != ACTION_AFTER_WRITE &&
        kind != ACTION_AFTER_SET)
        return S_FALSE;
    Master master;
    HRESULT result = GetMemberRefMasterInfo(id, &master);
    // Before a write the master is only fetched, which shows whether its value can be encoded; the
    // servants stay untouched.
    if (FAILED(result) || kind == ACTION_BEFORE_WRITE) return result;
    bool online = false;
    result = m_handler.GetOnline(&online);
    if (FAILED(result)) return result;
    // Online, the servants are cut from the display value if there is one, otherwise from the
    // stored value.
    const bool isShown = online && master.displayValue.vt != VT_EMPTY;
    for (const DWORD servantId : std::vector(m_servantsOfMaster[id])) {
        Servant servant;
        CComVariant value;
        result = GetMemberRefServantInfo(servantId, id, &servant);
        if (SUCCEEDED(result))
            result = DoMemberRefMasterServiceForServant(master, isShown ? master.displayValue : master.value,
                                                        servant, &value);
        // S_FALSE comes from a master without a value: the servant then keeps its own, and the
        // loop goes on. A real failure ends it, with the earlier servants already stored.
        if (result == S_OK) result = StoreAndNotify(servantId, value);
        if (FAILED(result)) return result;
    }
    if (!isShown) return S_OK;
    // The master takes over its display value only after all servants have been stored.
    result = StoreAndNotify(id, master.displayValue);
    if (FAILED(result)) return result;
    return m_handler.SendActiveXParamMessage(AXM_DISPLAY_VALUE_CHANGED, CFdtVariant(id), master.displayValue);
}

HRESULT MemberReferences::InvokeMemberRefServantService(DWORD id, DWORD kind) {
    if (kind != ACTION_AFTER_SET) return S_FALSE;
    bool online = false;
    HRESULT result = m_handler.GetOnline(&online);
    if (FAILED(result)) return result;
    // A servant may belong to several masters, each with an offset of its own. The first failure
    // leaves the remaining masters as they are.
    for (const auto& [masterId, bitOffset] : std::map(m_MemberRefServantsMap[id])) {
        Master master;
        Servant servant;
        CComVariant value;
        result = GetMemberRefMasterInfo(masterId, &master);
        if (SUCCEEDED(result)) result = GetMemberRefServantInfo(id, masterId, &servant);
        if (SUCCEEDED(result))
            result = DoMemberRefServantServiceForMaster(master, servant, master.value, &value);
        if (SUCCEEDED(result)) result = StoreAndNotify(masterId, value);
        // The device gets a second merge, into the display value instead of the stored one, so the
        // neighbouring bits are sent as displayed.
        if (SUCCEEDED(result) && online && master.displayValue.vt != VT_EMPTY) {
            VARIANT_BOOL written = VARIANT_FALSE;
            result = DoMemberRefServantServiceForMaster(master, servant, master.displayValue, &value);
            if (SUCCEEDED(result))
                result = m_handler.WriteDeviceParameter(CFdtVariant(masterId), value, &written);
        }
        if (FAILED(result)) return result;
    }
    return S_OK;
}

HRESULT MemberReferences::GetMemberRefMasterInfo(DWORD id, Master* master) {
    ParInfo info;
    const HRESULT result = m_handler.GetItemById(id, &info);
    if (FAILED(result)) return result;
    master->value = info.m_vValue;
    master->displayValue = info.m_vDisplayValue;
    master->type = info.m_vtDataType;
    if (info.m_vtDataType == byteArray) {
        // A byte array may be shorter than its limit at the moment, so the limit gives the length.
        // Other types are as long as their encoded value; if that has no bytes, no servant fits.
        master->bytes = info.m_vMaxValue->ulVal;
        return S_OK;
    }
    std::vector<BYTE> bytes;
    const HRESULT encoded = EncodeValue(master->value, &bytes);
    master->bytes = static_cast<DWORD>(bytes.size());
    return encoded;
}

HRESULT MemberReferences::GetMemberRefServantInfo(DWORD id, DWORD masterId, Servant* servant) {
    ParInfo info;
    HRESULT result = m_handler.GetItemById(id, &info);
    if (FAILED(result)) return result;
    servant->value = info.m_vValue;
    servant->type = info.m_vtDataType;
    // Call this for linked pairs only: the index operator would add a missing link, with offset 0.
    servant->bitOffset = m_MemberRefServantsMap[id][masterId];

    CComVariant length;
    // The property wins over what the type says, and it counts in bits, since it is used without a
    // factor.
    if (m_handler.GetPrivateProperty(CFdtVariant(id), u"Length", &length) == S_OK && length.vt != VT_EMPTY) {
        result = FdtVariantChangeType(&length, &length, VT_UI4);
        servant->bits = length.ulVal;
    } else if (info.m_vtDataType == VT_BSTR || info.m_vtDataType == byteArray) {
        result = LengthFromLimits(info, &servant->bits);
    } else {
        GetVarTypeSize(info.m_vtDataType, &servant->bits);
    }
    return result;
}

HRESULT MemberReferences::DoMemberRefMasterServiceForServant(const Master& master, const VARIANT& masterValue,
                                                             const Servant& servant, VARIANT* value) {
    if (!servant.FitsInto(master)) return E_UNEXPECTED;
    // The buffer begins as zeros, so a servant of 12 bits leaves the other 4 bits of its 2 bytes
    // at 0.
    std::vector<BYTE> source, bytes(servant.Bytes());
    HRESULT result = BytesOf(masterValue, master.bytes, &source);
    if (result != S_OK) return result;
    result = CopyBits(bytes.data(), servant.Bytes(), 0, servant.bits, source.data(), master.bytes,
                      servant.bitOffset);
    return SUCCEEDED(result) ? DecodeValue(bytes, servant.type, value) : result;
}

HRESULT MemberReferences::DoMemberRefServantServiceForMaster(const Master& master, const Servant& servant,
                                                             const VARIANT& masterValue, VARIANT* value) {
    if (!servant.FitsInto(master)) return E_UNEXPECTED;
    std::vector<BYTE> target, bytes;
    HRESULT result = BytesOf(masterValue, master.bytes, &target);
    // Unlike in the other direction, S_FALSE is accepted: an empty master starts as zeros, and an
    // empty servant sets its bits to 0.
    if (SUCCEEDED(result)) result = BytesOf(servant.value, servant.Bytes(), &bytes);
    if (SUCCEEDED(result)) {
        // Only the servant's own bits change. With 8 bits at offset 4 in 2 bytes, the 4 bits on
        // either side keep what the master had.
        result = CopyBits(target.data(), master.bytes, servant.bitOffset, servant.bits, bytes.data(),
                          servant.Bytes(), 0);
    }
    return SUCCEEDED(result) ? DecodeValue(target, master.type, value) : result;
}

// The message goes out only once the value is stored, so a listener that reads it back does not
// find the old one.
HRESULT MemberReferences::StoreAndNotify(DWORD id, const VARIANT& value) {
    const HRESULT result = m_handler.SetParamValue(id, value);
    return SUCCEEDED(result) ? m_handler.SendActiveXParamMessage(AXM_VALUE_CHANGED, CFdtVariant(id), value)
                             : result;
}
