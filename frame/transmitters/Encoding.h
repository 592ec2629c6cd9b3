#pragma once

// The bytes of a cell, as numbers and as text.

#include <span>

#include "frame/transmitters/DeviceTable.h"

namespace transmitters {

DWORD WholeFromBytes(std::span<const BYTE> bytes);
float RealFromBytes(std::span<const BYTE> bytes);  // the first four
std::vector<BYTE> BytesFromWhole(DWORD value, size_t length);
std::vector<BYTE> BytesFromReal(float value);

std::string TextFromBytes(const Format& format, std::span<const BYTE> bytes);
// Throws std::invalid_argument when the text is no such value or doesn't fit.
std::vector<BYTE> BytesFromText(const Format& format, std::string_view text);

}  // namespace transmitters
