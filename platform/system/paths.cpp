/*
 * Maps platform paths to paths of the system below and finds names there ignoring case. SystemPath
 * settles the drive and splits the rest into parts; JoinIgnoringCase then walks down folder by
 * folder and asks FindIgnoringCase for the spelling on disk. The registry uses the same helpers
 * for its keys and values.
 */
#include "platform/system/paths.h"

#include <pwd.h>
#include <unistd.h>

#include <algorithm>
#include <cctype>
#include <cerrno>
#include <cstdlib>

#include "platform/system/files.h"
#include "platform/system/text.h"

namespace fs = std::filesystem;

namespace {

// Looks at the link itself, so a link whose target is gone still counts as a name in use.
bool Exists(const fs::path& path) {
    std::error_code ignored;
    return fs::exists(fs::symlink_status(path, ignored));
}

// An empty HOME counts as unset; the user database is asked next, and "/tmp" is the last resort.
fs::path HomeFolder() {
    if (const char* home = std::getenv("HOME"); home && *home) return home;
    const passwd* user = getpwuid(getuid());
    return user && user->pw_dir ? user->pw_dir : "/tmp";
}

}  // namespace

fs::path UserRoot() {
    if (const char* root = std::getenv("PLATFORM_ROOT"); root && *root) return root;
    if (const char* data = std::getenv("XDG_DATA_HOME"); data && *data)
        return fs::path(data) / "dtm-platform";
    return HomeFolder() / ".local/share/dtm-platform";
}

fs::path SystemPath(std::string_view path) {
    std::string text(path);
    std::ranges::replace(text, '\\', '/');
    // Setting bit 0x20 makes an ASCII letter small, so "C:" and "c:" lead to the same folder.
    const bool hasDrive =
        text.size() >= 2 && text[1] == ':' && ((text[0] | 0x20) >= 'a' && (text[0] | 0x20) <= 'z');
    if (!hasDrive) {
        if (text.empty()) return text;
        return JoinIgnoringCase(text[0] == '/' ? "/" : "", SplitPath(text, '/'));
    }
    std::vector<std::string> parts;
    // "." and ".." are resolved in the text, before the file system sees them: "C:\a\..\b" becomes
    // drives/c/b, and so does "C:\..\b". Without a drive they are passed on as they are.
    for (std::string& part : SplitPath(std::string_view(text).substr(2), '/')) {
        if (part == ".") continue;
        if (part != "..") {
            parts.push_back(std::move(part));
        } else if (!parts.empty()) {  // above a drive's root is nothing
            parts.pop_back();
        }
    }
    return JoinIgnoringCase(UserRoot() / "drives" / std::string(1, static_cast<char>(text[0] | 0x20)), parts);
}

std::vector<std::string> SplitPath(std::string_view path, char separator) {
    std::vector<std::string> parts;
    while (!path.empty()) {
        // Without a further separator the end is the end of the text, so the last part is taken as
        // well.
        const std::size_t end = std::min(path.find(separator), path.size());
        if (end > 0) parts.emplace_back(path.substr(0, end));
        path.remove_prefix(std::min(end + 1, path.size()));
    }
    return parts;
}

// Parts must not begin with "/", since "/=" would then drop the folder before them.
fs::path JoinIgnoringCase(fs::path folder, const std::vector<std::string>& parts) {
    fs::path asWritten = folder;
    for (const std::string& part : parts) asWritten /= part;
    // The exact spelling wins as a whole and saves listing folders.
    if (Exists(asWritten)) return asWritten;
    bool known = true;
    for (const std::string& part : parts) {
        // Once a part is not found, known stays false and the remaining parts are appended as
        // given, without a search.
        const std::string found = known ? FindIgnoringCase(folder, part) : std::string();
        known = !found.empty();
        folder /= known ? found : part;
    }
    return folder;
}

std::string FindIgnoringCase(const fs::path& folder, const std::string& name) {
    // A name such as "123.45" has no other spelling, so the folder need not be listed. Testing c <
    // 0 first keeps negative values from isalpha, which is not defined for them.
    const bool hasLetters = std::ranges::any_of(name, [](char c) { return c < 0 || std::isalpha(c); });
    if (Exists(folder / name)) return name;
    if (!hasLetters) return {};
    std::string found;
    std::error_code error;
    // An empty folder stands for the current one, which the iterator must be given as ".".
    for (fs::directory_iterator entry(folder.empty() ? "." : folder, error), end; !error && entry != end;
         entry.increment(error)) {
        std::string candidate = entry->path().filename();
        // Folders are listed in no fixed order; taking the smallest name makes the answer the same
        // each time.
        if (EqualIgnoringCase(candidate, name) && (found.empty() || candidate < found)) found = candidate;
    }
    return found;
}

DWORD ErrorFromErrno(int error) {
    switch (error) {
        case 0:
            return ERROR_SUCCESS;
        case ENOENT:
            return ERROR_FILE_NOT_FOUND;
        case ENOTDIR:
            return ERROR_PATH_NOT_FOUND;
        case EEXIST:
        case ENOTEMPTY:
            return ERROR_ALREADY_EXISTS;
        case EBADF:
            return ERROR_INVALID_HANDLE;
        case ENOMEM:
            return ERROR_NOT_ENOUGH_MEMORY;
        case ENOSPC:
        case EDQUOT:
            return ERROR_DISK_FULL;
        case ENAMETOOLONG:
            return ERROR_INVALID_NAME;
        case EINVAL:
            return ERROR_INVALID_PARAMETER;
        case EIO:
            return ERROR_READ_FAULT;
        // EACCES and EPERM end up here, along with values that have no entry above.
        default:
            return ERROR_ACCESS_DENIED;
    }
}
