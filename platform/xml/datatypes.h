#pragma once

// The data types that a schema can give to attributes and texts.

#include <string_view>

using XmlTypeCheck = bool (*)(std::string_view text);

// Null for types that take every text, and for unknown ones.
XmlTypeCheck FindXmlType(std::string_view name);
