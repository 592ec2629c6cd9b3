#include "toolkit/values/qoFDT_DeviceBytes.h"

#include <algorithm>
#include <cstring>

#include "toolkit/include/qoFDT_Text.h"
#include "toolkit/values/qoFDT_ArrayElements.h"

namespace {

constexpr std::size_t kLongestText = 256;  // bytes that ParseHexBytes takes

// Devices count days from here.
constexpr DATE kFirstDay = 30682;  // 1984-01-01
constexpr DWORD kSecondsOfDay = 24 * 60 * 60;

// Puts the bytes of a number, in memory order, into the order that the flags tell, or back.
void OrderBytes(BYTE* bytes, std::size_t size, DWORD flags) {
    if (flags & ENCODE_SWAP_HALVES && size == 4) std::swap_ranges(bytes, bytes + 2, bytes + 2);
    if (!(flags & ENCODE_LITTLE_ENDIAN)) std::reverse(bytes, bytes + size);
}

// Bytes of a number in a VARIANT; 0 for any other type.
std::size_t NumberSize(VARTYPE type) {
    switch (type) {
        case VT_I1:
        case VT_UI1:
            return 1;
        case VT_I2:
        case VT_UI2:
            return 2;
        case VT_I4:
        case VT_UI4:
        case VT_R4:
            return 4;
        case VT_R8:
        case VT_I8:
        case VT_UI8:
            return 8;
        default:
            return 0;
    }
}

HRESULT EncodeTimeOfDay(DATE date, std::vector<BYTE>* bytes, DWORD flags) {
    SYSTEMTIME time;
    if (!VariantTimeToSystemTime(date, &time)) return E_INVALIDARG;
    const DWORD milliseconds = ((time.wHour * 60u + time.wMinute) * 60u + time.wSecond) * 1000u;
    bytes->resize(sizeof milliseconds);
    std::memcpy(bytes->data(), &milliseconds, sizeof milliseconds);
    OrderBytes(bytes->data(), bytes->size(), flags & ENCODE_LITTLE_ENDIAN);
    return S_OK;
}

DWORD BigEndian(std::span<const BYTE> bytes) {
    DWORD number = 0;
    for (const BYTE byte : bytes) number = number << 8 | byte;
    return number;
}

// The longest form: milliseconds, minute, hour, day, month, year. Devices fill spare bits with flags.
DATE DecodeCalendarTime(std::span<const BYTE> bytes) {
    SYSTEMTIME time{};
    time.wSecond = static_cast<WORD>(BigEndian(bytes.first(2)) / 1000);
    time.wMinute = bytes[2] & 0x3F;
    time.wHour = bytes[3] & 0x1F;
    time.wDay = bytes[4] & 0x1F;
    time.wMonth = bytes[5] & 0x3F;
    const WORD year = bytes[6] & 0x7F;
    time.wYear = static_cast<WORD>(year + (year < 70 ? 2000 : 1900));
    DATE date = 0;
    return SystemTimeToVariantTime(&time, &date) ? date : 0;
}

HRESULT DecodeDate(std::span<const BYTE> bytes, DATE* date) {
    if (bytes.size() == 7) {
        *date = DecodeCalendarTime(bytes);
        return S_OK;
    }
    if (bytes.size() != 4 && bytes.size() != 6) return E_INVALIDARG;
    const DWORD seconds = BigEndian(bytes.first(4)) / 1000 % kSecondsOfDay;
    *date = kFirstDay + BigEndian(bytes.subspan(4)) + static_cast<double>(seconds) / kSecondsOfDay;
    return S_OK;
}

std::u16string DecodeDeviceText(std::span<const BYTE> bytes) {
    std::u16string text = DecodeText({reinterpret_cast<const char*>(bytes.data()), bytes.size()});
    for (char16_t& c : text) {
        if (c < u' ' && c != u'\n' && c != u'\r') c = u' ';
    }
    return text;
}

HRESULT DecodeNumber(std::span<const BYTE> bytes, std::size_t size, VARIANT* number, DWORD flags) {
    BYTE ordered[8] = {};
    // An unsigned number may come with fewer bytes, as many fields of a device have.
    if (number->vt == VT_UI4 && !(flags & ENCODE_LITTLE_ENDIAN)) {
        if (bytes.size() > size) return E_INVALIDARG;
        std::copy(bytes.begin(), bytes.end(), ordered + size - bytes.size());
    } else {
        if (bytes.size() < size) return E_INVALIDARG;
        std::copy_n(bytes.begin(), size, ordered);
    }
    OrderBytes(ordered, size, flags);
    std::memcpy(&number->bVal, ordered, size);
    return S_OK;
}

CComVariant MakeByteArray(std::span<const BYTE> bytes) {
    CComVariant array;
    array.parray = SafeArrayCreateVector(VT_UI1, 0, static_cast<ULONG>(bytes.size()));
    if (!array.parray) AtlThrow(E_FAIL);
    array.vt = VT_ARRAY | VT_UI1;
    std::copy(bytes.begin(), bytes.end(), ArrayElements<BYTE>(array, VT_UI1).begin());
    return array;
}

int HexDigit(char16_t c) {
    if (c >= u'0' && c <= u'9') return c - u'0';
    if (c >= u'A' && c <= u'F') return c - u'A' + 10;
    if (c >= u'a' && c <= u'f') return c - u'a' + 10;
    return -1;
}

}  // namespace

HRESULT EncodeValue(const VARIANT& value, std::vector<BYTE>* bytes, DWORD flags) {
    if (!bytes) return E_INVALIDARG;
    bytes->clear();
    if (const std::size_t size = NumberSize(value.vt)) {
        bytes->assign(&value.bVal, &value.bVal + size);
        OrderBytes(bytes->data(), size, flags);
        return S_OK;
    }
    switch (value.vt) {
        case VT_BOOL:
            bytes->push_back(value.boolVal == VARIANT_TRUE ? 1 : 0);
            return S_OK;
        case VT_DATE:
            return EncodeTimeOfDay(value.date, bytes, flags);
        case VT_BSTR: {
            const std::string text = EncodeText(ViewOf(value.bstrVal));
            bytes->assign(text.begin(), text.end());
            return S_OK;
        }
        case VT_ARRAY | VT_UI1: {
            const ArrayElements<BYTE> elements(value, VT_UI1);
            bytes->assign(elements.begin(), elements.end());
            return elements.Result();
        }
        default:
            return S_FALSE;
    }
}

HRESULT DecodeValue(std::span<const BYTE> bytes, VARTYPE type, VARIANT* value, DWORD flags) {
    if (!value || bytes.empty()) return E_INVALIDARG;
    CComVariant decoded;
    HRESULT hr = S_OK;
    if (const std::size_t size = NumberSize(type)) {
        decoded.vt = type;
        hr = DecodeNumber(bytes, size, &decoded, flags);
    } else if (type == VT_BOOL) {
        decoded = CComVariant(bytes[0] != 0);
    } else if (type == VT_DATE) {
        decoded.vt = type;
        hr = DecodeDate(bytes, &decoded.date);
    } else if (type == VT_BSTR) {
        decoded = CComVariant(std::u16string_view(DecodeDeviceText(bytes)));
    } else if (type == (VT_ARRAY | VT_UI1)) {
        decoded = MakeByteArray(bytes);
    } else {
        hr = E_UNEXPECTED;
    }
    return SUCCEEDED(hr) ? decoded.Detach(value) : hr;
}

HRESULT VariantToHexString(const VARIANT& value, BSTR* hex, DWORD flags) {
    if (!hex) return E_INVALIDARG;
    std::vector<BYTE> bytes;
    const HRESULT hr = EncodeValue(value, &bytes, flags);
    if (SUCCEEDED(hr)) *hex = CComBSTR(HexOf(bytes)).Detach();
    return hr;
}

HRESULT ParseValueText(const OLECHAR* hex, VARTYPE type, VARIANT* value, DWORD flags) {
    const auto bytes = BytesOfHex(ViewOfText(hex));
    return bytes ? DecodeValue(*bytes, type, value, flags) : E_INVALIDARG;
}

std::u16string HexOf(std::span<const BYTE> bytes) {
    constexpr char16_t digits[] = u"0123456789ABCDEF";
    std::u16string hex(2 * bytes.size(), u'\0');
    char16_t* next = hex.data();
    for (const BYTE byte : bytes) {
        *next++ = digits[byte >> 4];
        *next++ = digits[byte & 0xF];
    }
    return hex;
}

std::optional<std::vector<BYTE>> BytesOfHex(std::u16string_view hex) {
    if (hex.size() % 2 != 0) return std::nullopt;
    std::vector<BYTE> bytes(hex.size() / 2);
    for (std::size_t i = 0; i < bytes.size(); ++i) {
        const int high = HexDigit(hex[2 * i]), low = HexDigit(hex[2 * i + 1]);
        if (high < 0 || low < 0) return std::nullopt;
        bytes[i] = static_cast<BYTE>(high << 4 | low);
    }
    return bytes;
}

int HexStringToBytes(const OLECHAR* hex, BYTE* buffer, DWORD size) {
    const auto bytes = BytesOfHex(ViewOfText(hex));
    if (!buffer || !bytes || bytes->size() > size) return -1;
    std::copy(bytes->begin(), bytes->end(), buffer);
    return static_cast<int>(bytes->size());
}

HRESULT ParseHexBytes(BYTE* buffer, DWORD* length, const OLECHAR* hex) {
    if (!buffer || !length || !hex) return E_INVALIDARG;
    const auto bytes = BytesOfHex(hex);
    if (!bytes || bytes->size() > kLongestText) return E_INVALIDARG;
    const bool fits = bytes->size() <= *length;
    *length = static_cast<DWORD>(bytes->size());
    if (!fits) return E_OUTOFMEMORY;
    std::copy(bytes->begin(), bytes->end(), buffer);
    return S_OK;
}

HRESULT BytesToHexString(const BYTE* bytes, DWORD count, BSTR* hex) {
    if (!bytes || !hex) return E_POINTER;
    if (count == 0) return E_INVALIDARG;
    *hex = CComBSTR(HexOf({bytes, count})).Detach();
    return S_OK;
}

HRESULT ByteArrayToHexString(const VARIANT* value, BSTR* hex, bool lenient) {
    if (!value || !hex) return E_POINTER;
    const ArrayElements<BYTE> bytes(*value, VT_UI1);
    const bool isByteArray = value->vt == (VT_ARRAY | VT_UI1);
    if (FAILED(bytes.Result()) && (isByteArray || !lenient)) return bytes.Result();
    *hex = CComBSTR(HexOf(bytes.Items())).Detach();
    return S_OK;
}

HRESULT HexStringToByteArray(VARIANT* value, const OLECHAR* hex, bool keepEmpty) {
    if (!value) return E_POINTER;
    const auto bytes = BytesOfHex(ViewOfText(hex));
    if (!bytes) return E_INVALIDARG;
    if (bytes->empty() && !keepEmpty) return VariantClear(value);
    return MakeByteArray(*bytes).Detach(value);
}

HRESULT CopyBits(BYTE* destination, DWORD destinationLength, DWORD destinationOffset, DWORD bits,
                 const BYTE* source, DWORD sourceLength, DWORD sourceOffset) {
    if (!destination || !source) return E_INVALIDARG;
    const ULONGLONG sourceBits = ULONGLONG{8} * sourceLength;
    const ULONGLONG held = sourceBits > sourceOffset ? sourceBits - sourceOffset : 0;
    const auto count = static_cast<DWORD>(std::min<ULONGLONG>(bits, held));
    if (ULONGLONG{destinationOffset} + count > ULONGLONG{8} * destinationLength) return E_INVALIDARG;

    if ((destinationOffset | sourceOffset | count) % 8 == 0) {
        std::memmove(destination + destinationOffset / 8, source + sourceOffset / 8, count / 8);
        return S_OK;
    }
    for (DWORD i = 0; i < count; ++i) {
        const DWORD from = sourceOffset + i, to = destinationOffset + i;
        const BYTE mask = static_cast<BYTE>(1u << to % 8);
        if (source[from / 8] >> from % 8 & 1) {
            destination[to / 8] |= mask;
        } else {
            destination[to / 8] &= static_cast<BYTE>(~mask);
        }
    }
    return S_OK;
}
