/*
 * Offers the Win32 file calls on top of POSIX descriptors. Paths go through SystemPath, and access
 * and disposition become flags for open. An opened file lives in a File object behind a handle,
 * which the later calls look up again. Failures leave their number in the thread's last error,
 * mostly translated from errno, so errno has to be read before another system call can change it.
 */
#include "platform/system/files.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <cstring>
#include <mutex>
#include <string>

#include "platform/system/paths.h"
#include "platform/threads/handles.h"

namespace fs = std::filesystem;

namespace {

// Owns the descriptor and closes it when the last shared pointer to it goes.
class File : public KernelObject {
public:
    explicit File(int descriptor) : descriptor(descriptor) {}
    ~File() override { close(descriptor); }

    const int descriptor;
};

BOOL Failed(DWORD error) {
    SetLastError(error);
    return FALSE;
}

// A drive is there without anybody having made it.
void EnsureDrive(LPCSTR path) {
    // For a path such as C:\a.txt only "C:" is made. A failure is ignored here because the open or
    // mkdir that follows will fail and report it.
    std::error_code ignored;
    if (path[0] && path[1] == ':') fs::create_directories(SystemPath(std::string_view(path, 2)), ignored);
}

int FlagsOf(DWORD access, DWORD disposition, DWORD flags) {
    int result = O_CLOEXEC | O_NOCTTY;
    const bool writes = access & (GENERIC_WRITE | FILE_APPEND_DATA);
    result |= !writes ? O_RDONLY : (access & GENERIC_READ) ? O_RDWR : O_WRONLY;
    // Append access alone sends every write to the end of the file. Together with GENERIC_WRITE,
    // writes go to the current position.
    if ((access & FILE_APPEND_DATA) && !(access & GENERIC_WRITE)) result |= O_APPEND;
    if (flags & FILE_FLAG_OPEN_REPARSE_POINT) result |= O_NOFOLLOW;
    switch (disposition) {
        case CREATE_NEW:
            return result | O_CREAT | O_EXCL;
        case CREATE_ALWAYS:
            return result | O_CREAT | O_TRUNC;
        case OPEN_ALWAYS:
            return result | O_CREAT;
        case TRUNCATE_EXISTING:
            return result | O_TRUNC;
        default:
            return result;
    }
}

DWORD AttributesOf(const struct stat& status) {
    DWORD attributes = S_ISDIR(status.st_mode) ? FILE_ATTRIBUTE_DIRECTORY : 0;
    if (S_ISLNK(status.st_mode)) attributes |= FILE_ATTRIBUTE_REPARSE_POINT;
    // Read-only means that nobody may write: mode 0444 counts, 0644 does not.
    if (!(status.st_mode & (S_IWUSR | S_IWGRP | S_IWOTH))) attributes |= FILE_ATTRIBUTE_READONLY;
    return attributes ? attributes : FILE_ATTRIBUTE_NORMAL;
}

DWORD SplitSize(std::uint64_t size, DWORD* high) {
    // A size of 0x140000000 gives 1 in the high half and returns 0x40000000.
    if (high) *high = static_cast<DWORD>(size >> 32);
    return static_cast<DWORD>(size);
}

}  // namespace

HANDLE CreateFileA(LPCSTR path, DWORD access, DWORD, void*, DWORD disposition, DWORD flags, HANDLE) {
    const auto fail = [](DWORD error) {
        SetLastError(error);
        return INVALID_HANDLE_VALUE;
    };
    if (!path || !*path) return fail(ERROR_PATH_NOT_FOUND);
    if (disposition != OPEN_EXISTING && disposition != TRUNCATE_EXISTING) EnsureDrive(path);
    const int descriptor = open(SystemPath(path).c_str(), FlagsOf(access, disposition, flags), 0666);
    if (descriptor < 0) return fail(errno == EEXIST ? ERROR_FILE_EXISTS : ErrorFromErrno(errno));
    // The File takes the descriptor over before the checks below, so a refusal closes it too.
    auto file = std::make_shared<File>(descriptor);
    struct stat status;
    // open accepts a directory for reading, so it has to be turned away here.
    if (fstat(descriptor, &status) != 0 || S_ISDIR(status.st_mode)) return fail(ERROR_ACCESS_DENIED);
    return OpenHandle(std::move(file));
}

BOOL ReadFile(HANDLE handle, void* buffer, DWORD size, DWORD* read, void*) {
    if (read) *read = 0;
    const auto file = ObjectOfHandle<File>(handle);
    if (!file) return Failed(ERROR_INVALID_HANDLE);
    DWORD done = 0;
    while (done < size) {
        const ssize_t part = ::read(file->descriptor, static_cast<char*>(buffer) + done, size - done);
        // The end of the file is no error: the call succeeds with fewer bytes, or with none.
        if (part == 0) break;
        if (part < 0 && errno == EINTR) continue;
        if (part < 0) return Failed(ErrorFromErrno(errno));
        done += static_cast<DWORD>(part);
    }
    if (read) *read = done;
    return TRUE;
}

BOOL WriteFile(HANDLE handle, const void* data, DWORD size, DWORD* written, void*) {
    if (written) *written = 0;
    const auto file = ObjectOfHandle<File>(handle);
    if (!file) return Failed(ERROR_INVALID_HANDLE);
    DWORD done = 0;
    while (done < size) {
        const ssize_t part = ::write(file->descriptor, static_cast<const char*>(data) + done, size - done);
        if (part < 0 && errno == EINTR) continue;
        if (part < 0) return Failed(errno == EIO ? ERROR_WRITE_FAULT : ErrorFromErrno(errno));
        done += static_cast<DWORD>(part);
        // Updated after each part, so after a failure halfway the caller still learns how much was
        // written.
        if (written) *written = done;
    }
    return TRUE;
}

DWORD GetFileSize(HANDLE handle, DWORD* sizeHigh) {
    const auto file = ObjectOfHandle<File>(handle);
    struct stat status;
    if (!file || fstat(file->descriptor, &status) != 0) {
        SetLastError(ERROR_INVALID_HANDLE);
        return INVALID_FILE_SIZE;
    }
    // The low half of a real size can equal INVALID_FILE_SIZE; a cleared last error tells the
    // caller that it is a size.
    SetLastError(ERROR_SUCCESS);
    return SplitSize(static_cast<std::uint64_t>(status.st_size), sizeHigh);
}

BOOL CreateDirectoryA(LPCSTR path, void*) {
    if (!path || !*path) return Failed(ERROR_PATH_NOT_FOUND);
    EnsureDrive(path);
    if (mkdir(SystemPath(path).c_str(), 0777) == 0) return TRUE;
    // For mkdir, ENOENT means that a parent directory is missing, hence the path error and not the
    // file one.
    return Failed(errno == ENOENT ? ERROR_PATH_NOT_FOUND : ErrorFromErrno(errno));
}

BOOL DeleteFileA(LPCSTR path) {
    if (!path || !*path) return Failed(ERROR_PATH_NOT_FOUND);
    return unlink(SystemPath(path).c_str()) == 0 ? TRUE : Failed(ErrorFromErrno(errno));
}

DWORD GetFileAttributesA(LPCSTR path) {
    struct stat status;
    if (path && stat(SystemPath(path).c_str(), &status) == 0) return AttributesOf(status);
    // errno says something only if stat was called, which a null path prevents.
    SetLastError(path ? ErrorFromErrno(errno) : ERROR_PATH_NOT_FOUND);
    return INVALID_FILE_ATTRIBUTES;
}
