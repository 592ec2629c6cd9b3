#pragma once

// Device bytes as people write them: "01 0A ff" or "010AFF".

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "platform/automation/types.h"

// Throws std::invalid_argument when `text` holds anything but pairs of hex digits and blanks.
std::vector<BYTE> BytesFromHex(std::string_view text);
std::string HexFromBytes(std::span<const BYTE> bytes);  // "010AFF"

// A decimal number from 0 to 255; throws std::invalid_argument.
BYTE ByteFromText(std::string_view text);
