#pragma once

// Automation texts: UTF-16 that carries its length in bytes, so zeros inside a text survive.
// A null BSTR is an empty text that stays null when it is copied, packed or stored.

#include <string_view>

#include "platform/automation/types.h"

using BSTR = OLECHAR*;

// Each returns a new text that the caller frees with SysFreeString, or null when memory runs out;
// a null source of SysAllocString gives null, of the other two a text filled with zeros.
PLATFORM_API BSTR SysAllocString(const OLECHAR* text);
PLATFORM_API BSTR SysAllocStringLen(const OLECHAR* text, UINT characters);
PLATFORM_API BSTR SysAllocStringByteLen(const char* bytes, UINT length);

PLATFORM_API void SysFreeString(BSTR text);
PLATFORM_API UINT SysStringLen(BSTR text);
PLATFORM_API UINT SysStringByteLen(BSTR text);

// The whole text, zeros inside included; empty for null. Valid as long as the BSTR.
inline std::u16string_view ViewOf(BSTR text) {
    return text ? std::u16string_view(text, SysStringLen(text)) : std::u16string_view();
}

// Owns one BSTR. A failed allocation throws CAtlException with E_OUTOFMEMORY.
class PLATFORM_API CComBSTR {
public:
    CComBSTR() = default;
    CComBSTR(const OLECHAR* text);  // up to the first zero; null stays null
    CComBSTR(int length, const OLECHAR* text);
    explicit CComBSTR(std::u16string_view text);
    explicit CComBSTR(const char* utf8);
    explicit CComBSTR(std::string_view utf8);
    CComBSTR(const CComBSTR& other);  // whole text, null stays null
    CComBSTR(CComBSTR&& other) noexcept : m_str(other.Detach()) {}
    ~CComBSTR() { SysFreeString(m_str); }

    CComBSTR& operator=(const CComBSTR& other);
    CComBSTR& operator=(CComBSTR&& other) noexcept;
    CComBSTR& operator=(const OLECHAR* text);

    operator BSTR() const { return m_str; }
    std::u16string_view View() const { return ViewOf(m_str); }

    // For out arguments: frees what it held, so the callee's text is not lost and nothing leaks.
    BSTR* operator&() {
        Empty();
        return &m_str;
    }

    UINT Length() const { return SysStringLen(m_str); }
    UINT ByteLength() const { return SysStringByteLen(m_str); }
    void Empty() { Attach(nullptr); }
    void Attach(BSTR text);           // takes over the text
    BSTR Detach();                    // hands the text to the caller
    BSTR Copy() const;                // a new text for the caller
    HRESULT CopyTo(BSTR* out) const;  // the same, as an out argument
    void Append(std::u16string_view text);
    CComBSTR& operator+=(std::u16string_view text) {
        Append(text);
        return *this;
    }

    // Character by character; null equals "".
    friend bool operator==(const CComBSTR& a, const CComBSTR& b) { return a.View() == b.View(); }
    friend bool operator==(const CComBSTR& a, const OLECHAR* b) {
        return a.View() == (b ? std::u16string_view(b) : std::u16string_view());
    }

    BSTR m_str = nullptr;
};
