#include "frame/ReplaceFile.h"

#include <fcntl.h>
#include <unistd.h>

#include <cerrno>
#include <cstdio>
#include <cstring>

namespace {

bool WriteFile(const std::string& path, std::string_view content) {
    const int file = open(path.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0666);
    if (file < 0) return false;
    bool written = true;
    while (written && !content.empty()) {
        const ssize_t count = write(file, content.data(), content.size());
        written = count > 0;
        if (written) content.remove_prefix(static_cast<size_t>(count));
    }
    written = written && fsync(file) == 0;
    const int error = errno;
    if (close(file) == 0 && written) return true;
    errno = written ? errno : error;
    return false;
}

}  // namespace

std::string ReplaceFile(const std::string& path, std::string_view content) {
    const std::string temporary = path + ".new";
    if (WriteFile(temporary, content) && std::rename(temporary.c_str(), path.c_str()) == 0) return {};
    const std::string reason = std::strerror(errno);
    unlink(temporary.c_str());
    return reason;
}
