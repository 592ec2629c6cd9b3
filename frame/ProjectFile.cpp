#include "frame/ProjectFile.h"

#include <fcntl.h>
#include <unistd.h>

#include <cstring>
#include <filesystem>
#include <fstream>
#include <sstream>
#include <stdexcept>

#include "frame/Documents.h"
#include "frame/Hex.h"

namespace {

constexpr char kFormat[] = "1";

// CRC-32 of everything that is stored, so that a changed value is noticed as well as a lost line.
class Checksum {
public:
    void Add(std::span<const BYTE> bytes) {
        for (BYTE byte : bytes) {
            m_crc ^= byte;
            for (int bit = 0; bit < 8; ++bit) m_crc = (m_crc >> 1) ^ (m_crc & 1 ? 0xEDB88320 : 0);
        }
    }
    void Add(const std::string& text) {
        Add({reinterpret_cast<const BYTE*>(text.c_str()), text.size() + 1});  // the zero keeps texts apart
    }
    std::string Text() const {
        const DWORD crc = ~m_crc;
        const BYTE bytes[] = {static_cast<BYTE>(crc >> 24), static_cast<BYTE>(crc >> 16),
                              static_cast<BYTE>(crc >> 8), static_cast<BYTE>(crc)};
        return HexFromBytes(bytes);
    }

private:
    DWORD m_crc = 0xFFFFFFFF;
};

std::string ChecksumOf(const std::vector<StoredInstance>& instances) {
    Checksum checksum;
    for (const StoredInstance& instance : instances) {
        for (const std::string* text : {&instance.name, &instance.systemTag, &instance.progId})
            checksum.Add(*text);
        checksum.Add(instance.dataSet);
    }
    return checksum.Text();
}

std::string ContentOf(const std::vector<StoredInstance>& instances) {
    std::string text = "<?xml version=\"1.0\" encoding=\"UTF-8\"?>\n<FrameProject format=\"" +
                       std::string(kFormat) + "\" checksum=\"" + ChecksumOf(instances) + "\">\n";
    for (const StoredInstance& instance : instances) {
        text += "  <Instance name=\"" + Escape(instance.name) + "\" systemTag=\"" +
                Escape(instance.systemTag) + "\" progId=\"" + Escape(instance.progId) + "\" dataSet=\"" +
                HexFromBytes(instance.dataSet) + "\"/>\n";
    }
    return text + "</FrameProject>\n";
}

[[noreturn]] void Fail(const std::string& path, const std::string& why) {
    throw std::runtime_error("the project file \"" + path + "\" " + why);
}

// Writes all of it to the disk.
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
    return close(file) == 0 && written;
}

}  // namespace

void WriteProjectFile(const std::string& path, const std::vector<StoredInstance>& instances) {
    const std::string temporary = path + ".new";
    if (!WriteFile(temporary, ContentOf(instances)) || std::rename(temporary.c_str(), path.c_str()) != 0) {
        const std::string reason = std::strerror(errno);
        unlink(temporary.c_str());
        Fail(path, "cannot be written: " + reason);
    }
}

std::vector<StoredInstance> ReadProjectFile(const std::string& path) {
    std::ifstream file(path, std::ios::binary);
    if (!file) Fail(path, "cannot be read: " + std::string(std::strerror(errno)));
    std::ostringstream content;
    content << file.rdbuf();

    const auto document = ParseDocument(CComBSTR(content.str()), "the project file \"" + path + "\"");
    const std::string format = SelectText(document, u"FrameProject/@format");
    if (format.empty()) Fail(path, "is no project file");
    if (format != kFormat) Fail(path, "has format " + format + ", which this frame does not know");
    std::vector<StoredInstance> instances;
    for (const auto& node : SelectNodes(document, u"FrameProject/Instance")) {
        instances.push_back(
            {SelectText(node, u"@name"), SelectText(node, u"@systemTag"), SelectText(node, u"@progId"), {}});
        try {
            instances.back().dataSet = BytesFromHex(SelectText(node, u"@dataSet"));
        } catch (const std::invalid_argument&) {
            Fail(path, "is damaged: the data set of \"" + instances.back().name + "\" is incomplete");
        }
    }
    if (ChecksumOf(instances) != SelectText(document, u"FrameProject/@checksum"))
        Fail(path, "is damaged: its checksum does not fit");
    return instances;
}
