/*
 * Appends lines to a file and counts those it could not write. Write hands the note about lost
 * lines and the new line to Append as one text, so both arrive or neither does, and the count goes
 * back to 0 only then.
 */
#include "frame/LineFile.h"

#include <fcntl.h>
#include <unistd.h>

#include <cerrno>
#include <cstring>
#include <utility>

bool LineFile::Open(const std::string& path) {
    Close();
    m_file = open(path.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0666);
    return m_file >= 0;
}

void LineFile::Close() {
    if (m_file >= 0) close(std::exchange(m_file, -1));
    m_lost = 0;
}

// All of it or nothing.
bool LineFile::Append(const std::string& text) {
    for (size_t written = 0; written < text.size();) {
        const ssize_t count = write(m_file, text.data() + written, text.size() - written);
        if (count > 0) {
            written += static_cast<size_t>(count);
            continue;
        }
        const int error = errno;
        const off_t end = lseek(m_file, 0, SEEK_CUR);  // a pipe has none and keeps the part
        if (end >= 0) {
            // If 4 of 9 bytes went in and the end is now 14, the file is cut back to 10. The
            // position must go back too, or the next write would leave a gap.
            const off_t start = end - static_cast<off_t>(written);
            if (ftruncate(m_file, start) == 0) lseek(m_file, start, SEEK_SET);
        }
        errno = error;
        return false;
    }
    return true;
}

std::string LineFile::Write(const std::string& line) {
    if (m_file < 0) return {};
    const std::string gap =
        m_lost ? "(" + std::to_string(m_lost) + " lines are missing here: they could not be written)\n" : "";
    if (Append(gap + line + "\n")) {
        m_lost = 0;
        return {};
    }
    return m_lost++ ? "" : std::strerror(errno);
}
