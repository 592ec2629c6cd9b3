/*
 * Allocates and frees UTF-16 blocks with a length in front, and builds the owning CComBSTR on
 * them. A BSTR points just past the Header inside one calloc block, so length queries and the free
 * step back by one Header and need a pointer that was made here. The Sys functions report failure
 * as null, while CComBSTR passes its allocations through Require and throws; CopyTo returns an
 * HRESULT instead. Copying assignments make the new text first and swap it in with Attach, so a
 * throw leaves the old text in place.
 */
#include "platform/automation/bstr.h"

#include <cstdlib>
#include <limits>
#include <utility>

#include "platform/automation/errors.h"
#include "platform/system/text.h"

namespace {

// Stands right before the text's first character.
struct Header {
    std::uint32_t unused;
    std::uint32_t bytes;
};

Header* HeaderOf(BSTR text) {
    return reinterpret_cast<Header*>(text) - 1;
}

// calloc supplies the final zero character and, for a null source, the whole zero filling. 5 bytes
// take 5 + 2 + 1 after the header, so bytes 6 and 7 form a complete zero character.
BSTR NewText(const void* source, std::size_t bytes) {
    if (bytes > std::numeric_limits<std::int32_t>::max()) return nullptr;
    // An odd length still ends in a whole zero character.
    void* block = std::calloc(1, sizeof(Header) + bytes + sizeof(OLECHAR) + bytes % 2);
    if (!block) return nullptr;
    auto* header = static_cast<Header*>(block);
    header->bytes = static_cast<std::uint32_t>(bytes);
    if (source && bytes) std::memcpy(header + 1, source, bytes);
    return reinterpret_cast<BSTR>(header + 1);
}

BSTR Require(BSTR text) {
    if (!text) AtlThrow(E_OUTOFMEMORY);
    return text;
}

BSTR NewText(std::u16string_view text) {
    return Require(NewText(text.data(), text.size() * sizeof(OLECHAR)));
}

}  // namespace

BSTR SysAllocString(const OLECHAR* text) {
    return text ? NewText(text, std::char_traits<OLECHAR>::length(text) * sizeof(OLECHAR)) : nullptr;
}

BSTR SysAllocStringLen(const OLECHAR* text, UINT characters) {
    return NewText(text, std::size_t{characters} * sizeof(OLECHAR));
}

BSTR SysAllocStringByteLen(const char* bytes, UINT length) {
    return NewText(bytes, length);
}

void SysFreeString(BSTR text) {
    if (text) std::free(HeaderOf(text));
}

UINT SysStringLen(BSTR text) {
    return SysStringByteLen(text) / sizeof(OLECHAR);
}
UINT SysStringByteLen(BSTR text) {
    return text ? HeaderOf(text)->bytes : 0;
}

// Null is sorted out first, because SysAllocString answers it with null and Require would take
// that for a lack of memory.
CComBSTR::CComBSTR(const OLECHAR* text) : m_str(text ? Require(SysAllocString(text)) : nullptr) {}

CComBSTR::CComBSTR(int length, const OLECHAR* text) {
    if (length < 0) AtlThrow(E_INVALIDARG);
    m_str = Require(SysAllocStringLen(text, static_cast<UINT>(length)));
}

CComBSTR::CComBSTR(std::u16string_view text) : m_str(NewText(text)) {}
CComBSTR::CComBSTR(const char* utf8) : m_str(utf8 ? NewText(ToUtf16(utf8)) : nullptr) {}
CComBSTR::CComBSTR(std::string_view utf8) : m_str(NewText(ToUtf16(utf8))) {}
CComBSTR::CComBSTR(const CComBSTR& other) : m_str(other.Copy()) {}

CComBSTR& CComBSTR::operator=(const CComBSTR& other) {
    if (this != std::addressof(other)) Attach(other.Copy());
    return *this;
}

CComBSTR& CComBSTR::operator=(CComBSTR&& other) noexcept {
    if (this != std::addressof(other)) Attach(other.Detach());
    return *this;
}

CComBSTR& CComBSTR::operator=(const OLECHAR* text) {
    Attach(CComBSTR(text).Detach());
    return *this;
}

void CComBSTR::Attach(BSTR text) {
    // Attaching the text that is already held must not free it.
    if (text != m_str) SysFreeString(std::exchange(m_str, text));
}

BSTR CComBSTR::Detach() {
    return std::exchange(m_str, nullptr);
}

BSTR CComBSTR::Copy() const {
    return m_str ? Require(NewText(m_str, ByteLength())) : nullptr;
}

HRESULT CComBSTR::CopyTo(BSTR* out) const {
    if (!out) return E_POINTER;
    *out = m_str ? NewText(m_str, ByteLength()) : nullptr;
    // A null result is a failure only when there was a text to copy.
    return m_str && !*out ? E_OUTOFMEMORY : S_OK;
}

void CComBSTR::Append(std::u16string_view text) {
    std::u16string joined(View());
    // The joined copy exists before Attach frees the old text, so the argument may be a view into
    // this very string.
    Attach(NewText(joined.append(text)));
}
