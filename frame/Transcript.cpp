/*
 * Keeps a numbered log of nested calls and passes its lines on in order. Begin appends an open
 * line and End completes it; WriteEnded then writes from m_written up to the first line still
 * open, so an outer call holds back the inner ones. A timer that Begin sets runs Watch, which
 * writes whatever is waiting, ended or not. m_first <= m_written <= Count() holds throughout, and
 * a line's number minus m_first is its place in the deque.
 */
#include "frame/Transcript.h"

#include <cstdio>

#include "frame/Later.h"

namespace {

constexpr size_t kLinesKept = 20000;
constexpr DWORD kLongCall = 1000;  // milliseconds

}  // namespace

Transcript::Transcript() : m_self(std::make_shared<Transcript*>(this)) {}

// The timer's work shares m_self and finds null in it after the end, so it does not touch a
// destroyed object.
Transcript::~Transcript() {
    *m_self = nullptr;
    CloseHandle(m_news);
}

bool Transcript::WriteTo(const std::string& path, Show complain) {
    m_complain = std::move(complain);
    m_file.Close();
    return path.empty() || m_file.Open(path);
}

Transcript::Open Transcript::Begin(char direction, const std::string& what) {
    SYSTEMTIME now;
    GetLocalTime(&now);
    char start[40];
    std::snprintf(start, sizeof start, "%02u:%02u:%02u.%03u T%u %c ", now.wHour, now.wMinute, now.wSecond,
                  now.wMilliseconds, GetCurrentThreadId(), direction);
    m_lines.push_back({start + std::string(2 * m_depth++, ' ') + what});
    // One timer is pending at a time; Watch clears the flag, and the next Begin sets another.
    if (!m_watched) {
        m_watched = true;
        RunLater(kLongCall, [self = m_self] {
            if (*self) (*self)->Watch();
        });
    }
    return {Count() - 1, what};
}

void Transcript::End(const Open& call, const std::string& result) {
    --m_depth;
    // Watch has already written this line as running, so the end gets its own: P1 IDtm.Config(<FDT
    // ...>) gives P1 IDtm.Config has ended = S_OK.
    if (call.number < m_written) {
        Add('=', call.what.substr(0, call.what.find('(')) + " has ended", result);
        return;
    }
    Line& line = m_lines[call.number - m_first];
    line.text += " = " + result;
    line.ended = true;
    WriteEnded();
    SetEvent(m_news);
}

// Whoever waits for a long call can see what it is.
void Transcript::Watch() {
    m_watched = false;
    for (; m_written < Count(); ++m_written) {
        const Line& line = m_lines[m_written - m_first];
        Write(line.ended ? line.text : line.text + " is running");
    }
}

std::string Transcript::Find(size_t start, const std::string& text) const {
    for (size_t i = std::max(start, m_first); i < Count(); ++i) {
        const std::string& line = m_lines[i - m_first].text;
        if (line.find(text) != std::string::npos) return line;
    }
    return {};
}

void Transcript::Write(const std::string& line) {
    if (const std::string failure = m_file.Write(line); !failure.empty() && m_complain)
        m_complain("lines of the transcript are lost: " + failure);
    if (m_show) m_show(line);
}

void Transcript::WriteEnded() {
    for (; m_written < Count() && m_lines[m_written - m_first].ended; ++m_written) {
        Write(m_lines[m_written - m_first].text);
    }
    // Lines not yet written are kept beyond the limit, since End still has to reach them.
    for (; m_lines.size() > kLinesKept && m_first < m_written; ++m_first) m_lines.pop_front();
}

// --- Texts ------------------------------------------------------------------------------------------------

std::string Describe(BSTR text) {
    if (!text) return "null";
    std::string line;
    for (char c : ToUtf8(ViewOf(text))) {
        const bool blank = c == ' ' || c == '\t' || c == '\r' || c == '\n';
        if (!blank)
            line += c;
        else if (!line.ends_with(' '))
            line += ' ';
    }
    return line.starts_with('<') ? line : '"' + line + '"';
}

std::string DescribeResult(HRESULT result) {
    if (result == S_OK) return "S_OK";
    if (result == S_FALSE) return "S_FALSE";
    char number[12];
    std::snprintf(number, sizeof number, "%08X", static_cast<DWORD>(result));
    return number;
}
