/*
 * Works out where the library and its documents lie on disk, and loads texts from files and HTML
 * resources. Relative paths start from the folder of the module that holds this code, so
 * MakeAbsolutePath and ResolveDocumentPath both build on GetModulePath and FolderOfPath. Wide
 * paths pass through ToUtf8 before they reach the narrow Windows calls. Texts and paths handed out
 * through a BSTR pointer belong to the caller, and that pointer is written on success alone.
 */
#include "toolkit/system/qoFDT_Files.h"

#include <array>
#include <string_view>

#include "toolkit/include/qoFDT_Text.h"

namespace {

// Where the file name begins.
std::size_t NameStart(std::u16string_view path) {
    // Without a separator find_last_of gives npos, and npos + 1 wraps to 0: the whole path is the
    // name. In "C:\a\b.txt" the last separator is at 4, so the name starts at 5.
    return path.find_last_of(u"/\\") + 1;
}

bool IsFolder(const WIN32_FIND_DATAA& found) {
    return found.dwFileAttributes & FILE_ATTRIBUTE_DIRECTORY;
}

// Calls visit with each match until it answers true; tells whether it did.
template <class Visit>
bool FindInFolder(const std::string& pattern, Visit&& visit) {
    WIN32_FIND_DATAA found;
    const HANDLE search = FindFirstFileA(pattern.c_str(), &found);
    if (search == INVALID_HANDLE_VALUE) return false;
    bool isDone = false;
    do {
        // FindFirstFileA has already filled in the first match, so visit comes before
        // FindNextFileA.
        isDone = visit(found);
    } while (!isDone && FindNextFileA(search, &found));
    FindClose(search);
    return isDone;
}

// The file's path, empty when there is none. folder ends with a separator.
std::string FindInTree(const std::string& folder, const std::string& fileName) {
    std::string path;
    FindInFolder(folder + fileName, [&](const WIN32_FIND_DATAA& found) {
        // A pattern can match folders too; they are passed over and the search goes on. The name
        // comes from the match, since fileName may hold wildcards.
        if (!IsFolder(found)) path = folder + found.cFileName;
        return !path.empty();
    });
    if (!path.empty()) return path;
    FindInFolder(folder + "*", [&](const WIN32_FIND_DATAA& found) {
        if (IsFolder(found)) path = FindInTree(folder + found.cFileName + "\\", fileName);
        return !path.empty();
    });
    return path;
}

// Editors put a mark in front of UTF-8 texts.
std::string_view WithoutByteOrderMark(std::string_view text) {
    return text.starts_with("\xEF\xBB\xBF") ? text.substr(3) : text;
}

}  // namespace

std::string GetModulePath() {
    // The address of a function in this very module finds the library, where a null module would
    // give the program that loaded it.
    const HMODULE module = ModuleFromAddress(reinterpret_cast<const void*>(&GetModulePath));
    std::string path(MAX_PATH, '\0');
    DWORD length = GetModuleFileNameA(module, path.data(), static_cast<DWORD>(path.size()));
    // A path that does not fit is cut and the full buffer size returned, so the buffer doubles
    // until the length stays below it.
    while (length >= path.size()) {
        path.resize(2 * path.size());
        length = GetModuleFileNameA(module, path.data(), static_cast<DWORD>(path.size()));
    }
    path.resize(length);
    // Asked without a buffer, the call returns the size with the closing zero, or 0 on failure;
    // then the path stays as it is.
    std::string longPath(GetLongPathNameA(path.c_str(), nullptr, 0), '\0');
    if (longPath.empty()) return path;
    length = GetLongPathNameA(path.c_str(), longPath.data(), static_cast<DWORD>(longPath.size()));
    // On success the length excludes the zero and is smaller than the buffer. Anything else means
    // failure or a path that has grown since the first call.
    if (length == 0 || length >= longPath.size()) return path;
    longPath.resize(length);
    return longPath;
}

CComBSTR FolderOfPath(const OLECHAR* path) {
    const std::u16string_view text = ViewOfText(path);
    const std::size_t end = NameStart(text);
    return end == 0 ? CComBSTR() : CComBSTR(text.substr(0, end));
}

CComBSTR FileNameOfPath(const OLECHAR* path) {
    const std::u16string_view name = ViewOfText(path).substr(NameStart(ViewOfText(path)));
    return name.empty() ? CComBSTR() : CComBSTR(name);
}

const char* FindExtension(const char* path) {
    if (!path) return nullptr;
    const std::string_view text = path;
    const std::size_t dot = text.rfind('.');
    // A dot before a later separator belongs to a folder: "a.b/c" has its dot at 1 and a slash at
    // 3, so the result points at the closing zero.
    const bool isInFolder = dot != text.npos && text.find_first_of("/\\", dot) != text.npos;
    return path + (dot == text.npos || isInFolder ? text.size() : dot);
}

bool IsUrlOrAbsolutePath(const OLECHAR* path) {
    const std::u16string text = ToUpper(ViewOfText(path));
    if (text.starts_with(u'/')) return true;
    constexpr std::array<std::u16string_view, 5> marks = {u"HTTP://", u"FTP://", u"FILE://", u":\\", u":/"};
    for (const std::u16string_view mark : marks) {
        if (text.find(mark) != text.npos) return true;
    }
    return false;
}

CComBSTR MakeAbsolutePath(const OLECHAR* path) {
    if (IsUrlOrAbsolutePath(path)) return CComBSTR(ViewOfText(path));
    // FolderOfPath keeps the last separator, so the relative path can be appended directly.
    CComBSTR absolute = FolderOfPath(ToUtf16(GetModulePath()).c_str());
    absolute += ViewOfText(path);
    return absolute;
}

CComBSTR ResolveDocumentPath(const OLECHAR* path, bool searchModuleFolder) {
    CComBSTR absolute = MakeAbsolutePath(path);
    if (!searchModuleFolder || FileExists(absolute)) return absolute;
    CComBSTR beside = FolderOfPath(ToUtf16(GetModulePath()).c_str());
    // Only the file name is kept: "sub\a.htm" becomes "a.htm" beside the library. Whether that
    // file exists is not checked here.
    beside += FileNameOfPath(path).View();
    return beside;
}

bool FileExists(const OLECHAR* path) {
    if (!path || !*path) return false;
    const DWORD attributes = GetFileAttributesA(ToUtf8(path).c_str());
    return attributes != INVALID_FILE_ATTRIBUTES && !(attributes & FILE_ATTRIBUTE_DIRECTORY);
}

HRESULT FindFileInFolderTree(const OLECHAR* folder, const OLECHAR* fileName, BSTR* path) {
    if (!folder || !fileName || !*fileName || !path) return E_INVALIDARG;
    std::string root = ToUtf8(folder);
    if (!root.ends_with('\\') && !root.ends_with('/')) root += '\\';
    const std::string found = FindInTree(root, ToUtf8(fileName));
    // S_FALSE passes SUCCEEDED, so callers must compare with S_OK before they use the path.
    if (found.empty()) return S_FALSE;
    *path = CComBSTR(found).Detach();
    return S_OK;
}

HRESULT ReadFileToBstr(const OLECHAR* path, BSTR* text) {
    if (!path || !text) return E_INVALIDARG;
    const HANDLE file = CreateFileA(ToUtf8(path).c_str(), GENERIC_READ, FILE_SHARE_READ, nullptr,
                                    OPEN_EXISTING, FILE_ATTRIBUTE_NORMAL, nullptr);
    if (file == INVALID_HANDLE_VALUE) return E_FAIL;
    std::string bytes;
    // The returns inside leave just the lambda, so the file is closed after a failed or short read
    // too.
    const HRESULT hr = Guarded([&] {
        const DWORD size = GetFileSize(file, nullptr);
        if (size == INVALID_FILE_SIZE) return E_UNEXPECTED;
        bytes.resize(size);
        DWORD read = 0;
        return ReadFile(file, bytes.data(), size, &read, nullptr) && read == size ? S_OK : E_UNEXPECTED;
    });
    CloseHandle(file);
    if (SUCCEEDED(hr)) *text = CComBSTR(WithoutByteOrderMark(bytes.c_str())).Detach();
    return hr;
}

HRESULT GetHtmlResource(WORD id, BSTR* text, HMODULE module) {
    if (!text) return E_POINTER;
    const HRSRC resource = FindResourceA(module, MAKEINTRESOURCEA(id), MAKEINTRESOURCEA(RT_HTML));
    const void* bytes = resource ? LockResource(LoadResource(module, resource)) : nullptr;
    if (!bytes) return E_FAIL;
    // Resource data has no closing zero to rely on, so the length comes from SizeofResource. Its
    // memory belongs to the module and needs no release.
    const std::string_view html(static_cast<const char*>(bytes), SizeofResource(module, resource));
    if (html.empty()) return E_FAIL;
    *text = CComBSTR(WithoutByteOrderMark(html)).Detach();
    return S_OK;
}
