#include <sys/stat.h>

#include <algorithm>
#include <cstring>
#include <vector>

#include "platform/system/files.h"
#include "platform/system/paths.h"
#include "platform/system/text.h"
#include "platform/threads/handles.h"

namespace fs = std::filesystem;

namespace {

// "*" stands for any characters, "?" for one. Both texts in upper case.
bool Matches(std::u16string_view pattern, std::u16string_view name) {
    std::size_t p = 0, n = 0;
    std::size_t star = std::u16string_view::npos, retry = 0;
    while (n < name.size()) {
        if (p < pattern.size() && pattern[p] == u'*') {
            star = p++;
            retry = n;
        } else if (p < pattern.size() && (pattern[p] == u'?' || pattern[p] == name[n])) {
            ++p;
            ++n;
        } else if (star != std::u16string_view::npos) {
            p = star + 1;  // the last "*" takes one character more
            n = ++retry;
        } else {
            return false;
        }
    }
    return pattern.substr(p).find_first_not_of(u'*') == std::u16string_view::npos;
}

// What a search found, as it was when the search began.
class Search : public KernelObject {
public:
    Search(const fs::path& folder, std::u16string_view pattern) {
        std::error_code error;
        for (fs::directory_iterator entry(folder, error), end; !error && entry != end;
             entry.increment(error)) {
            const std::string name = entry->path().filename();
            if (Matches(pattern, ToUpper(ToUtf16(name)))) Add(entry->path(), name);
        }
        std::ranges::sort(m_hits, {}, [](const WIN32_FIND_DATAA& hit) {
            return std::pair(ToUpper(std::string_view(hit.cFileName)), std::string_view(hit.cFileName));
        });
    }

    BOOL Next(WIN32_FIND_DATAA* data) {
        if (m_next >= m_hits.size()) return FALSE;
        *data = m_hits[m_next++];
        return TRUE;
    }

private:
    void Add(const fs::path& path, const std::string& name) {
        WIN32_FIND_DATAA hit{};
        struct stat status;
        if (name.size() >= sizeof hit.cFileName || lstat(path.c_str(), &status) != 0) return;
        std::memcpy(hit.cFileName, name.c_str(), name.size() + 1);
        if (S_ISLNK(status.st_mode)) {
            // A link to a file counts as that file; one to a folder as no folder, so that nobody walks in.
            hit.dwFileAttributes = FILE_ATTRIBUTE_REPARSE_POINT;
            if (struct stat target; stat(path.c_str(), &target) == 0 && !S_ISDIR(target.st_mode))
                status = target;
        } else {
            hit.dwFileAttributes = S_ISDIR(status.st_mode) ? FILE_ATTRIBUTE_DIRECTORY : FILE_ATTRIBUTE_NORMAL;
        }
        const auto size = static_cast<std::uint64_t>(status.st_size);
        hit.nFileSizeHigh = static_cast<DWORD>(size >> 32);
        hit.nFileSizeLow = static_cast<DWORD>(size);
        m_hits.push_back(hit);
    }

    std::vector<WIN32_FIND_DATAA> m_hits;
    std::size_t m_next = 0;
};

}  // namespace

HANDLE FindFirstFileA(LPCSTR pattern, WIN32_FIND_DATAA* data) {
    if (!pattern || !data) {
        SetLastError(ERROR_INVALID_PARAMETER);
        return INVALID_HANDLE_VALUE;
    }
    const std::string_view text = pattern;
    const std::size_t nameAt = text.find_last_of("/\\:") + 1;  // 0 when there is none
    const std::string_view name = text.substr(nameAt);
    const fs::path folder = nameAt ? SystemPath(text.substr(0, nameAt)) : fs::path(".");
    auto search = std::make_shared<Search>(folder, name == "*.*" ? u"*" : ToUpper(ToUtf16(name)));
    if (search->Next(data)) return OpenHandle(std::move(search));
    std::error_code ignored;
    SetLastError(fs::is_directory(folder, ignored) ? ERROR_FILE_NOT_FOUND : ERROR_PATH_NOT_FOUND);
    return INVALID_HANDLE_VALUE;
}

BOOL FindNextFileA(HANDLE handle, WIN32_FIND_DATAA* data) {
    const auto search = ObjectOfHandle<Search>(handle);
    if (search && data && search->Next(data)) return TRUE;
    SetLastError(search ? ERROR_NO_MORE_FILES : ERROR_INVALID_HANDLE);
    return FALSE;
}

BOOL FindClose(HANDLE handle) {
    if (ObjectOfHandle<Search>(handle)) return CloseHandle(handle);
    SetLastError(ERROR_INVALID_HANDLE);
    return FALSE;
}
