#pragma once

// Texts under HKEY_CLASSES_ROOT, where classes are found. For the platform's own sources.

#include <optional>
#include <string>

#include "platform/automation/types.h"

// The text of a key, or of one of its values; nothing when it is missing.
std::optional<std::string> ReadClassText(const std::string& key, const char* value = nullptr);
HRESULT WriteClassText(const std::string& key, const std::string& text, const char* value = nullptr);
// With all below it; a missing one is fine.
HRESULT RemoveClassKey(const std::string& key);
