/*
 * Keeps the countdown for each live parameter and decides which ones are due. Clients of the same
 * id share one entry, which runs at the shortest interval asked for and goes when its last client
 * is removed. The owner calls Tick with the time passed, reports each read through Requested and
 * its end through Answered; a parameter whose read is pending is held back.
 */
#include "toolkit/thread/RefreshTable.h"

void RefreshTable::Shorten(SParamUpdateEntry& entry, DWORD interval) {
    if (interval >= entry.interval) return;
    entry.interval = interval;
    // Going from 1000 to 500 ms cuts a remaining time of 800 to 500 but leaves one of 300 as it
    // is, so a new client does not delay a read.
    entry.remaining = std::min(entry.remaining, interval);
}

void RefreshTable::Add(DWORD id, DWORD interval) {
    const auto [position, added] = m_entries.try_emplace(id, SParamUpdateEntry{interval, interval, 1});
    if (added) return;
    Shorten(position->second, interval);
    ++position->second.clients;
}

bool RefreshTable::Change(DWORD id, DWORD interval) {
    const auto position = m_entries.find(id);
    if (position == m_entries.end()) return false;
    // A longer interval changes nothing, since other clients may rely on the shorter one.
    Shorten(position->second, interval);
    return true;
}

bool RefreshTable::Remove(DWORD id) {
    const auto position = m_entries.find(id);
    if (position == m_entries.end()) return false;
    if (--position->second.clients == 0) m_entries.erase(position);
    return true;
}

std::vector<DWORD> RefreshTable::Tick(DWORD elapsed) {
    std::vector<DWORD> due;
    for (auto& [id, entry] : m_entries) {
        if (entry.pending && entry.answered) {
            entry.waited += elapsed;
            entry.pending = entry.waited < kAnswerTimeout;
        }
        if (entry.remaining > elapsed) {
            entry.remaining -= elapsed;
        } else if (entry.pending) {
            // Kept at 0, the entry is due on the first tick after its read stops pending.
            entry.remaining = 0;
        } else {
            // Starts a full interval and drops any overshoot: with an interval of 1000, 100 left
            // and 200 elapsed, the next read is 1000 ms away, not 900.
            entry.remaining = entry.interval;
            due.push_back(id);
        }
    }
    return due;
}

void RefreshTable::Requested(DWORD id, bool answered) {
    const auto position = m_entries.find(id);
    if (position == m_entries.end()) return;
    position->second.pending = true;
    position->second.answered = answered;
    position->second.waited = 0;
}

void RefreshTable::Answered(DWORD id) {
    const auto position = m_entries.find(id);
    if (position != m_entries.end()) position->second.pending = false;
}
