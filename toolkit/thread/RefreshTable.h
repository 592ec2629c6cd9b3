#pragma once

// Which parameters are to be read from the device again and again, and when. Knows no device and no thread.

#include <map>
#include <vector>

#include "platform/platform.h"

class RefreshTable {
public:
    // One more client wants the parameter. The shortest interval that anybody asked for counts.
    void Add(DWORD id, DWORD interval);
    // False when nobody wants it. A longer interval never replaces a shorter one.
    bool Change(DWORD id, DWORD interval);
    // One client less. False when nobody wanted it.
    bool Remove(DWORD id);

    // Counts the time down and answers what is due, in the order of the ids. What is being read is not due
    // again before its answer has come.
    std::vector<DWORD> Tick(DWORD elapsed);

    bool Contains(DWORD id) const { return m_entries.contains(id); }
    // A read is on its way. `answered` tells whether its answer will be reported; if so, one that is lost
    // counts as come after kAnswerTimeout.
    void Requested(DWORD id, bool answered);
    // The answer has come, or the read could not be sent.
    void Answered(DWORD id);

    static constexpr DWORD kAnswerTimeout = 5000;  // ms

private:
    struct SParamUpdateEntry {
        DWORD interval;
        DWORD remaining;
        DWORD clients;
        bool pending = false;
        bool answered = true;
        DWORD waited = 0;
    };
    static void Shorten(SParamUpdateEntry& entry, DWORD interval);

    std::map<DWORD, SParamUpdateEntry> m_entries;
};
