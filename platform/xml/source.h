#pragma once

// Reading XML files.

#include <filesystem>
#include <optional>
#include <string>

#include "platform/xml/syntax.h"

// The file's text as UTF-8, whatever its byte order mark or declaration says it is written in. An error for a
// missing file, an unknown encoding and bytes that are no text in it.
std::optional<XmlError> ReadXmlFile(const std::filesystem::path& path, std::string& text);
