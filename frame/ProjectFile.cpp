/*
 * Stores a project as one line of XML for each instance and reads back as much as damage has left.
 * ReadProjectFile takes out comments, LinesOf restores one element to a line, and ReadLines sorts
 * the lines into whole instances and damaged ones. Only when the head does not show the current
 * format and no instance is whole does ReadFirstFormat parse the content as one document. Damaged
 * lines are kept as text in the type that WriteProjectFile takes for unloaded instances, so a
 * caller can write them back unchanged.
 */
#include "frame/ProjectFile.h"

#include <algorithm>
#include <cctype>
#include <charconv>
#include <cstring>
#include <fstream>
#include <optional>
#include <sstream>
#include <stdexcept>

#include "frame/Documents.h"
#include "frame/Hex.h"
#include "frame/ReplaceFile.h"

namespace {

constexpr size_t kFormat = 2;

// CRC-32 of what is stored, so that a changed value is noticed.
class Checksum {
public:
    void Add(std::span<const BYTE> bytes) {
        for (BYTE byte : bytes) {
            m_crc ^= byte;
            // CRC-32 bit by bit, lowest bit first, with the polynomial in its reversed form. The
            // start value and the inversion in Text belong to it.
            for (int bit = 0; bit < 8; ++bit) m_crc = (m_crc >> 1) ^ (m_crc & 1 ? 0xEDB88320 : 0);
        }
    }
    // Which values are added, and in which order, is part of the file format: after a change here,
    // instances stored before would read as damaged.
    void Add(const StoredInstance& instance) {
        for (const std::string* text : {&instance.name, &instance.systemTag, &instance.progId}) Add(*text);
        Add(instance.dataSet);
    }
    void Add(const std::string& text) {
        Add({reinterpret_cast<const BYTE*>(text.c_str()), text.size() + 1});  // the zero keeps texts apart
    }
    std::string Text() const {
        const DWORD crc = ~m_crc;
        // Highest byte first: 0x1C291CA3 becomes the bytes 1C, 29, 1C, A3.
        const BYTE bytes[] = {static_cast<BYTE>(crc >> 24), static_cast<BYTE>(crc >> 16),
                              static_cast<BYTE>(crc >> 8), static_cast<BYTE>(crc)};
        return HexFromBytes(bytes);
    }

private:
    DWORD m_crc = 0xFFFFFFFF;
};

std::string ChecksumOf(const std::vector<StoredInstance>& instances) {
    Checksum checksum;
    for (const StoredInstance& instance : instances) checksum.Add(instance);
    return checksum.Text();
}

// The piece for isNew begins with the quote that closes dataSet and leaves its own value open,
// because the quote before checksum closes whichever came last: dataSet="0A" isNew="1"
// checksum="...".
std::string LineOf(const StoredInstance& instance) {
    return "<Instance name=\"" + Escape(instance.name) + "\" systemTag=\"" + Escape(instance.systemTag) +
           "\" progId=\"" + Escape(instance.progId) + "\" dataSet=\"" + HexFromBytes(instance.dataSet) +
           (instance.hasSettings ? "" : "\" isNew=\"1") + "\" checksum=\"" + ChecksumOf({instance}) + "\"/>";
}

[[noreturn]] void Fail(const std::string& path, const std::string& why) {
    throw std::runtime_error("the project file \"" + path + "\" " + why);
}

// Throws std::invalid_argument when the data set is no row of bytes.
StoredInstance InstanceOf(IXMLDOMNode* element) {
    return {SelectText(element, u"@name"), SelectText(element, u"@systemTag"),
            SelectText(element, u"@progId"), BytesFromHex(SelectText(element, u"@dataSet")),
            SelectText(element, u"@isNew") != "1"};
}

// --- The lines --------------------------------------------------------------------------------------------

// Without comments, whatever they hold, and a DOCTYPE.
std::string WithoutRemarks(const std::string& content) {
    std::string rest;
    size_t done = 0;
    for (size_t from = 0, end; (end = content.find("-->", from)) != content.npos; from = end + 3) {
        // Searches backwards from the end of the comment, so that one which has lost its end does
        // not swallow the instances after it: of "<!-- a <Instance/> <!-- b -->" only "<!-- b -->"
        // goes. The part searched includes the two dashes of the end, since in "<!-->" they belong
        // to the beginning as well.
        const size_t start = std::string_view(content).substr(from, end + 2 - from).rfind("<!--");
        if (start == content.npos) continue;  // its beginning is damaged
        rest.append(content, done, from + start - done);
        done = end + 3;
    }
    rest.append(content, done);

    const size_t start = rest.find("<!DOCTYPE");
    const size_t declarations = rest.find('[', start);
    size_t end = rest.find('>', start);
    // Declarations in brackets hold ">" themselves, so the end is the first one after "]". If no
    // end is found, the text stays as it is.
    if (declarations < end) end = rest.find('>', rest.find(']', declarations));
    return start == rest.npos || end == rest.npos ? rest : rest.erase(start, end + 1 - start);
}

// Each element in one line, as the frame has written it. Some editors join lines, or give each attribute its
// own.
std::vector<std::string> LinesOf(const std::string& content) {
    constexpr char kBlanks[] = " \t\r\xEF\xBB\xBF";  // the last three: some editors begin a file with them
    std::string parted;
    for (char last = 0; const char c : content) {
        // Here `last` is the last character that was no blank, so joined elements are parted even
        // with blanks between them. Where a line end was there already, this only makes an empty
        // line, which is dropped below.
        if (c == '<' && last == '>') parted += '\n';
        parted += c;
        if (!std::isspace(static_cast<unsigned char>(c))) last = c;
    }
    std::vector<std::string> lines;
    std::istringstream stream(parted);
    for (std::string line; std::getline(stream, line);) {
        const size_t start = line.find_first_not_of(kBlanks);
        if (start == line.npos) continue;
        line = line.substr(start, line.find_last_not_of(kBlanks) + 1 - start);
        // Of the two brackets between elements one may be damaged.
        const bool goesOn = !lines.empty() && (line.starts_with("</Instance>") ||
                                               (!line.starts_with('<') && !lines.back().ends_with('>')));
        // A line is joined to the one before when it does not begin with "<" and that one does not
        // end with ">": `<Instance name="A"` and `systemTag="A"/>` become one. If only the "<" of
        // an instance is damaged, the ">" before it still keeps the two apart.
        if (goesOn)
            lines.back() += ' ' + line;
        else
            lines.push_back(line);
    }
    return lines;
}

// Nothing when it is damaged.
std::optional<StoredInstance> ReadLine(const std::string& line) {
    try {
        const auto document = ParseDocument(CComBSTR(line), "the line");
        const auto elements = SelectNodes(document, u"Instance");
        if (elements.empty()) return {};
        const StoredInstance instance = InstanceOf(elements.front());
        // The checksum is made from the parsed values and not from the text, so other blanks or
        // another order of the attributes do no harm.
        if (ChecksumOf({instance}) == SelectText(elements.front(), u"@checksum")) return instance;
    } catch (const std::exception&) {
    }
    return {};
}

// The value as it stands there; damage may be anywhere.
std::string AttributeIn(const std::string& line, const std::string& name) {
    const auto skipBlanks = [&](size_t place) {
        // At most the size of the line, where a constant string yields a zero character, so the
        // comparisons below simply fail at the end.
        return std::min(line.find_first_not_of(" \t\r\n\v\f", place), line.size());
    };
    for (size_t at = 0; (at = line.find(name, at)) != line.npos;) {
        // Without a blank before it, the name is only the end of a longer word. In `<Instance name
        // = 'P1'` the name is at 10, the sign at 15 and the quote at 17, which gives the two
        // characters from 18 on. If the closing quote is lost, the rest of the line is taken.
        const bool begins = at > 0 && std::isspace(static_cast<unsigned char>(line[at - 1]));
        const size_t sign = skipBlanks(at += name.size());
        const size_t quote = skipBlanks(sign + 1);
        if (begins && line[sign] == '=' && (line[quote] == '"' || line[quote] == '\''))
            return line.substr(quote + 1, line.find(line[quote], quote + 1) - quote - 1);
    }
    return {};
}

// 0 when there is none.
size_t NumberIn(const std::string& line, const std::string& name) {
    const std::string text = AttributeIn(line, name);
    size_t number = 0;
    // Leaves the 0 when the text does not begin with a digit or the number is too large; "2x"
    // gives 2.
    std::from_chars(text.data(), text.data() + text.size(), number);
    return number;
}

std::string NameIn(const std::string& line) {
    const std::string name = AttributeIn(line, "name");
    try {
        // The parser turns entities such as &amp; back into characters. When it refuses the text,
        // the name is shown as it stands in the line.
        return SelectText(ParseDocument(CComBSTR("<Name>" + name + "</Name>"), "the name"), u"Name");
    } catch (const std::exception&) {
        return name;
    }
}

// `format` stays 0 when the head is damaged.
Project ReadLines(const std::vector<std::string>& lines, size_t& format) {
    Project project;
    size_t count = 0;
    for (size_t i = 0; i < lines.size(); ++i) {
        const std::string& line = lines[i];
        if (line.starts_with("<?xml") || line.starts_with("</")) continue;
        if (const auto instance = ReadLine(line)) {
            project.instances.push_back(*instance);
        } else if (!AttributeIn(line, "format").empty()) {
            // The head is known by its format attribute and not by the name of its element, which
            // may be damaged.
            format = NumberIn(line, "format");
            count = NumberIn(line, "instances");
        } else {
            const std::string name = NameIn(line);
            // Without a readable name the line is called by its place among the lines from
            // LinesOf, counted from 1, which may differ from its place in the file.
            project.damaged.push_back({name.empty() ? "line " + std::to_string(i + 1) : name, line,
                                       "it is damaged in the project file"});
        }
    }
    const size_t found = project.instances.size() + project.damaged.size();
    // If the head says 5 and 3 whole and 1 damaged are found, 1 is missing. With more found than
    // announced the difference would wrap around, hence 0.
    project.missing = count > found ? count - found : 0;
    return project;
}

// --- The first format -------------------------------------------------------------------------------------

Project ReadFirstFormat(const std::string& path, const std::string& content) {
    const auto document = ParseDocument(CComBSTR(content), "the project file \"" + path + "\"");
    if (SelectText(document, u"FrameProject/@format").empty()) Fail(path, "is no project file");
    Project project;
    for (const auto& node : SelectNodes(document, u"FrameProject/Instance")) {
        try {
            project.instances.push_back(InstanceOf(node));
        } catch (const std::invalid_argument&) {
            Fail(path, "is damaged: the data set of \"" + SelectText(node, u"@name") + "\" is incomplete");
        }
    }
    // One checksum runs over all instances in the order of the file, so it cannot tell which of
    // them is damaged, and the whole file is refused.
    if (ChecksumOf(project.instances) != SelectText(document, u"FrameProject/@checksum"))
        Fail(path, "is damaged: its checksum does not fit");
    return project;
}

}  // namespace

UnloadedInstance KeepUnloaded(const StoredInstance& instance, const std::string& reason) {
    return {instance.name, LineOf(instance), reason};
}

bool IsStorable(const std::string& name) {
    // Tries it out: a name that the parser refuses or changes no longer fits the checksum in its
    // line.
    return ReadLine(LineOf({name, name, "", {}})).has_value();
}

size_t WriteProjectFile(const std::string& path, const std::vector<StoredInstance>& instances,
                        const std::vector<UnloadedInstance>& unloaded) {
    // The number in the head includes the unloaded instances, as ReadLines counts damaged lines
    // among those found.
    std::string content = "<?xml version=\"1.0\" encoding=\"UTF-8\"?>\n<FrameProject format=\"" +
                          std::to_string(kFormat) + "\" instances=\"" +
                          std::to_string(instances.size() + unloaded.size()) + "\">\n";
    for (const StoredInstance& instance : instances) content += "  " + LineOf(instance) + "\n";
    for (const UnloadedInstance& instance : unloaded) content += "  " + instance.line + "\n";
    content += "</FrameProject>\n";
    const std::string failure = ReplaceFile(path, content);
    if (!failure.empty()) Fail(path, "cannot be written: " + failure);
    return std::hash<std::string>()(content);
}

Project ReadProjectFile(const std::string& path) {
    std::ifstream file(path, std::ios::binary);
    if (!file) Fail(path, "cannot be read: " + std::string(std::strerror(errno)));
    std::ostringstream stream;
    stream << file.rdbuf();
    const std::string content = WithoutRemarks(stream.str());

    size_t format = 0;
    Project project = ReadLines(LinesOf(content), format);
    if (format > kFormat)
        Fail(path, "has format " + std::to_string(format) + ", which this frame does not know");
    // The head may be damaged as well: one whole instance tells the format too.
    if (format != kFormat && project.instances.empty()) project = ReadFirstFormat(path, content);
    // Taken from the content before comments are removed, so it equals what WriteProjectFile
    // returned in the same run while the file is unchanged.
    project.hash = std::hash<std::string>()(stream.str());
    return project;
}
