#pragma once

// Values as the bytes of a device and as hex text ("0A1B", one pair of digits a byte, upper case when
// written, either case when read).

#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "platform/platform.h"

// Byte order of numbers. Without flags the most significant byte comes first, as HART has it.
inline constexpr DWORD ENCODE_LITTLE_ENDIAN = 1;
inline constexpr DWORD ENCODE_SWAP_HALVES = 2;  // of 32-bit values

// The bytes of a value. S_FALSE and no bytes for a type that a device does not know.
HRESULT EncodeValue(const VARIANT& value, std::vector<BYTE>* bytes, DWORD flags = 0);
// A value of the given type from bytes. E_INVALIDARG for too few of them, E_UNEXPECTED for a type that a
// device does not know; value is unchanged on failure. Bytes left over are ignored.
HRESULT DecodeValue(std::span<const BYTE> bytes, VARTYPE type, VARIANT* value, DWORD flags = 0);

// Both with hex text in place of the bytes; an empty text is E_INVALIDARG.
HRESULT VariantToHexString(const VARIANT& value, BSTR* hex, DWORD flags = 0);
HRESULT ParseValueText(const OLECHAR* hex, VARTYPE type, VARIANT* value, DWORD flags = 0);

// Hex text and bytes. Nothing for an odd length or a character that is no hex digit.
std::u16string HexOf(std::span<const BYTE> bytes);
std::optional<std::vector<BYTE>> BytesOfHex(std::u16string_view hex);

// The number of bytes written; 0 for an empty text; -1 for a bad text, a null or too small buffer.
int HexStringToBytes(const OLECHAR* hex, BYTE* buffer, DWORD size);
// length: the buffer's size in, the number of bytes out. E_OUTOFMEMORY with the length needed when the buffer
// is too small, E_INVALIDARG for a bad text or more than 256 bytes.
HRESULT ParseHexBytes(BYTE* buffer, DWORD* length, const OLECHAR* hex);
// E_INVALIDARG for no bytes.
HRESULT BytesToHexString(const BYTE* bytes, DWORD count, BSTR* hex);

// VT_ARRAY|VT_UI1 as hex text. Any other type: an empty text when lenient, else E_INVALIDARG.
HRESULT ByteArrayToHexString(const VARIANT* value, BSTR* hex, bool lenient);
// An empty text gives an empty array when keepEmpty, else VT_EMPTY.
HRESULT HexStringToByteArray(VARIANT* value, const OLECHAR* hex, bool keepEmpty);

// Copies a run of bits. Bit k is bit k % 8, from the least significant, of byte k / 8. No more bits are
// copied than the source holds behind its offset; when they do not fit into the destination, none is and the
// answer is E_INVALIDARG. Lengths are in bytes.
HRESULT CopyBits(BYTE* destination, DWORD destinationLength, DWORD destinationOffset, DWORD bits,
                 const BYTE* source, DWORD sourceLength, DWORD sourceOffset);
