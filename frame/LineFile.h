#pragma once

#include <string>

// A file that grows line by line. A full disk costs whole lines only, and once there is room again the file
// says how many, and goes on.
class LineFile {
public:
    LineFile() = default;
    ~LineFile() { Close(); }
    LineFile(const LineFile&) = delete;
    LineFile& operator=(const LineFile&) = delete;

    // Begins anew; false when it cannot be written.
    bool Open(const std::string& path);
    void Close();
    // The reason when this is the first line that is lost; empty otherwise.
    std::string Write(const std::string& line);

private:
    bool Append(const std::string& text);

    int m_file = -1;
    size_t m_lost = 0;  // since the last line that was written
};
