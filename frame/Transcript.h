#pragma once

// What happens between frame, DTMs and devices, one line each, in the order in which it begins.
//
//     12:04:31.250 T1 > P1 IDtm.Config(<FDT ...>) = S_OK TRUE           the frame calls a DTM
//     12:04:31.251 T1 <   P1 IDtmEvents.OnFunctionChanged("P1") = S_OK  the DTM calls the frame, meanwhile
//     12:04:31.300 T1 *   P1 HART 177 01 = code 0 status 40 00010107    an exchange on the line
//
// A line is written when its result is known and all lines before it are written. A call that lasts longer
// than a second is written as "running", and its end gets a line of its own.

#include <deque>
#include <functional>
#include <memory>
#include <string>

#include "frame/LineFile.h"
#include "platform/platform.h"

class Transcript {
public:
    Transcript();
    ~Transcript();
    Transcript(const Transcript&) = delete;
    Transcript& operator=(const Transcript&) = delete;

    using Show = std::function<void(const std::string& line)>;
    // Lines go to this file, which begins anew; an empty name ends that. False when it cannot be written.
    // When it cannot later on, `complain` is told once.
    bool WriteTo(const std::string& path, Show complain = nullptr);
    void ShowWith(Show show) { m_show = std::move(show); }

    // Calls end last in, first out.
    struct Open {
        size_t number;
        std::string what;
    };
    Open Begin(char direction, const std::string& what);
    void End(const Open& call, const std::string& result);
    // A line that is whole at once.
    void Add(char direction, const std::string& what, const std::string& result) {
        End(Begin(direction, what), result);
    }

    // Whether one of them has not come back.
    bool InCall() const { return m_depth > 0; }

    // Lines are numbered from 0 on.
    size_t Count() const { return m_first + m_lines.size(); }
    // The first line from `start` on that holds `text`; empty when there is none.
    std::string Find(size_t start, const std::string& text) const;
    // Waits, serving everybody, until something new happens; false when the time is over.
    bool WaitForNews(DWORD milliseconds) const { return WaitWithMessagePump(m_news, milliseconds); }
    // Lets them look around although nothing is new.
    void WakeWaiting() const { SetEvent(m_news); }

private:
    struct Line {
        std::string text;
        bool ended = false;
    };
    void Write(const std::string& line);
    void WriteEnded();
    void Watch();

    std::deque<Line> m_lines;
    size_t m_first = 0;    // number of the oldest line that is still kept
    size_t m_written = 0;  // number of the first line that is not yet written
    size_t m_depth = 0;
    bool m_watched = false;
    LineFile m_file;
    Show m_show;
    Show m_complain;
    const HANDLE m_news = CreateEvent(nullptr, FALSE, FALSE, nullptr);
    const std::shared_ptr<Transcript*> m_self;  // for the watch, which may come after the end
};

// How arguments and results look in a line.
std::string Describe(BSTR text);  // on one line; documents as they are, other texts in quotes
inline std::string Describe(const CComBSTR& text) {
    return Describe(text.m_str);
}
inline std::string Describe(LONG number) {
    return std::to_string(number);
}
inline std::string Describe(SHORT number) {
    return std::to_string(number);
}
inline std::string Describe(IUnknown* object) {
    return object ? "object" : "null";
}
std::string DescribeResult(HRESULT result);
inline std::string DescribeOut(VARIANT_BOOL flag) {
    return flag ? "TRUE" : "FALSE";
}
inline std::string DescribeOut(BSTR text) {
    return Describe(text);
}
inline std::string DescribeOut(IUnknown* object) {
    return Describe(object);
}
