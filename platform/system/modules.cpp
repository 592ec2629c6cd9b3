/*
 * Tells which loaded module an address belongs to and which file it came from, and checks and
 * spells out paths. Module handles are load addresses, so the loader's dladdr answers for
 * libraries, while the program's own path comes from /proc. Failures leave their reason in
 * SetLastError.
 */
#include <dlfcn.h>
#include <sys/auxv.h>

#include <cstring>
#include <string>

#include "platform/system/files.h"
#include "platform/system/paths.h"

namespace fs = std::filesystem;

namespace {

// Empty when the path cannot be found, which the caller reports as an invalid handle.
std::string PathOf(HMODULE module) {
    std::error_code error;
    // The loader knows the program only by the name that it was started with.
    if (!module || module == ModuleFromAddress(reinterpret_cast<const void*>(getauxval(AT_ENTRY)))) {
        return fs::read_symlink("/proc/self/exe", error);
    }
    Dl_info info;
    // dladdr accepts an address anywhere inside a library; only its base counts as a handle.
    if (!dladdr(module, &info) || info.dli_fbase != module || !info.dli_fname) return {};
    return fs::absolute(info.dli_fname, error).lexically_normal();
}

}  // namespace

// A module is known by the address at which it is loaded.
HMODULE ModuleFromAddress(const void* address) {
    Dl_info info;
    return dladdr(address, &info) ? info.dli_fbase : nullptr;
}

DWORD GetModuleFileNameA(HMODULE module, LPSTR path, DWORD size) {
    if (!path || size == 0) {
        SetLastError(ERROR_INSUFFICIENT_BUFFER);
        return 0;
    }
    const std::string found = PathOf(module);
    if (found.empty()) {
        SetLastError(ERROR_INVALID_HANDLE);
        return 0;
    }
    // Leaves room for the closing zero. A path of 10 characters with size 8 is cut to 7, and the
    // answer is 8.
    const std::size_t length = std::min<std::size_t>(found.size(), size - 1);
    std::memcpy(path, found.data(), length);
    path[length] = 0;
    if (length == found.size()) return static_cast<DWORD>(length);
    SetLastError(ERROR_INSUFFICIENT_BUFFER);
    return size;
}

DWORD GetLongPathNameA(LPCSTR shortPath, LPSTR longPath, DWORD size) {
    const fs::path found = shortPath ? SystemPath(shortPath) : fs::path();
    std::error_code ignored;
    // A null or empty path ends here too, since an empty path does not exist.
    if (!fs::exists(found, ignored)) {
        SetLastError(ERROR_FILE_NOT_FOUND);
        return 0;
    }
    const std::string& text = found.native();
    // The size needed counts the closing zero, the length on success does not: a path of 10
    // answers 11 for size 10 and 10 for size 11.
    if (!longPath || size <= text.size()) return static_cast<DWORD>(text.size() + 1);
    std::memcpy(longPath, text.c_str(), text.size() + 1);
    return static_cast<DWORD>(text.size());
}
