#pragma once

#include <string>
#include <string_view>

// Writes all of the content to the disk and only then takes the place of the old file, with its owner and
// mode: a failure, such as a full disk, leaves that as it was. Links are followed; what is no file, such as a
// pipe, is written to. The reason of the failure; empty when it is done.
std::string ReplaceFile(const std::string& path, std::string_view content);
