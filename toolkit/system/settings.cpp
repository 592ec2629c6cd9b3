/*
 * Reads a DTM's file settings from the "Files" key below the registry key of its profile.
 */
#include "toolkit/include/DtmProfile.h"
#include "toolkit/system/RegistryKey.h"

namespace {

RegistryKey FileSettings(const DtmProfile& profile) {
    return RegistryKey(std::string(profile.registryKey) + "\\Files");
}

}  // namespace

std::string ReadFileSetting(const DtmProfile& profile, const char* name) {
    // A missing value and an empty one both give an empty text.
    return FileSettings(profile).Text(name).value_or("");
}

bool HasFileSettings(const DtmProfile& profile) {
    return FileSettings(profile).Exists();
}

std::u16string GetPicturePath(const DtmProfile& profile, const char* file) {
    const std::string folder = ReadFileSetting(profile, "IconPath");
    // Without an icon folder the result is a single space, not an empty text, so callers cannot
    // test it with empty().
    return folder.empty() ? u" " : ToUtf16(folder + "\\" + file);
}
