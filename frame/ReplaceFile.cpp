#include "frame/ReplaceFile.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <csignal>
#include <cstring>
#include <filesystem>

namespace {

namespace fs = std::filesystem;

// Closes it too. False with the reason in errno.
bool WriteTo(int file, std::string_view content) {
    if (file < 0) return false;
    bool written = true;
    while (written && !content.empty()) {
        const ssize_t count = write(file, content.data(), content.size());
        written = count > 0;
        if (written) content.remove_prefix(static_cast<size_t>(count));
    }
    written = written && (fsync(file) == 0 || errno == EINVAL);  // only files have a disk
    const int error = errno;
    if (close(file) == 0 && written) return true;
    errno = written ? errno : error;
    return false;
}

// A pipe without a reader is a failure: neither waited for, nor the end of the program.
bool WriteDirectly(const std::string& path, std::string_view content) {
    const auto before = std::signal(SIGPIPE, SIG_IGN);
    const int file = open(path.c_str(), O_WRONLY | O_CLOEXEC | O_NONBLOCK);
    if (file >= 0) fcntl(file, F_SETFL, 0);  // the reader may take its time
    const bool written = WriteTo(file, content);
    std::signal(SIGPIPE, before);
    return written;
}

// Where links lead; nothing needs to be there yet.
std::string TargetOf(fs::path path) {
    std::error_code ignored;
    while (fs::is_symlink(path, ignored)) path = path.parent_path() / fs::read_symlink(path, ignored);
    return path.string();
}

// Who may not give files away keeps at least the group, so that a shared file stays shared. Nobody else gets
// to read it.
void TakeOwnerAndMode(int file, const struct stat& old) {
    const bool hasGroup =
        fchown(file, old.st_uid, old.st_gid) == 0 || fchown(file, static_cast<uid_t>(-1), old.st_gid) == 0;
    fchmod(file, old.st_mode & (hasGroup ? 07777 : 07707));
}

bool Replace(const std::string& path, const struct stat* old, std::string_view content) {
    const std::string target = TargetOf(path);
    std::string temporary = target;
    int file = -1;
    do {
        temporary += ".new";
        file = open(temporary.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, old ? 0600 : 0666);
    } while (file < 0 && errno == EEXIST);
    if (file < 0) return false;
    if (old) TakeOwnerAndMode(file, *old);
    if (WriteTo(file, content) && rename(temporary.c_str(), target.c_str()) == 0) return true;
    const int error = errno;
    unlink(temporary.c_str());
    errno = error;
    return false;
}

}  // namespace

std::string ReplaceFile(const std::string& path, std::string_view content) {
    struct stat old {};
    const bool exists = stat(path.c_str(), &old) == 0;
    bool done = false;
    if (exists && !S_ISREG(old.st_mode))
        done = WriteDirectly(path, content);
    else if (exists ? access(path.c_str(), W_OK) == 0 : errno == ENOENT)
        done = Replace(path, exists ? &old : nullptr, content);
    return done ? "" : std::strerror(errno);
}
