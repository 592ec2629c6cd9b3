#pragma once

// A text, or the number of one in the library's string table. Function tables and messages hold either.

#include "platform/automation/types.h"

class TextOrResource {
public:
    constexpr TextOrResource() = default;
    constexpr TextOrResource(const char* text) : m_text(text) {}  // UTF-8, not copied
    constexpr TextOrResource(UINT resourceId) : m_resourceId(resourceId) {}

    constexpr bool IsEmpty() const { return !m_text && m_resourceId == 0; }
    constexpr bool IsResource() const { return m_resourceId != 0; }
    constexpr const char* Text() const { return m_text; }  // null for a resource
    constexpr UINT ResourceId() const { return m_resourceId; }

private:
    const char* m_text = nullptr;
    UINT m_resourceId = 0;
};
