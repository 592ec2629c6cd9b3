#pragma once

#include "toolkit/include/interfaces/Dtm.h"

// Keeps the device online until the end of the scope.
class OnlineHold {
public:
    explicit OnlineHold(IDtmOnlineHold& dtm) : m_dtm(dtm), m_held(SUCCEEDED(dtm.HoldOnline())) {}
    OnlineHold(const OnlineHold&) = delete;
    OnlineHold& operator=(const OnlineHold&) = delete;
    ~OnlineHold() {
        if (m_held) m_dtm.ReleaseOnline();
    }

private:
    IDtmOnlineHold& m_dtm;
    bool m_held;
};
