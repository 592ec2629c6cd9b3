#pragma once

// Pages of the earlier Dq7 DTM in a window, bound to a DTM.

#include "Tervin Dq7 DTM/interfaces.h"
#include "tests/early/device_fixture.h"
#include "tests/toolkit/fixtures/PagesOf.h"

class Dq7Pages : public PagesOf<Dq7Test, IOnlineParameterize> {
protected:
    Dq7Pages() : PagesOf(dq7::PageClasses()) {}

    // With the values that it reads from the device first.
    Page OpenOnline(const char* word) {
        constexpr DWORD kReadingEnded = 0x9FFFFFFF;
        const Page page = Open(word, true);
        const std::vector<DWORD>& notices = page.site->notices;
        for (int i = 0; i < 500 && std::ranges::find(notices, kReadingEnded) == notices.end(); ++i) Pause(10);
        Forget();
        return page;
    }
    void Forget() {
        requests.clear();
        frame->Take();
    }
    static void Click(const Page& page, int button) {
        SendMessageA(page.Control(button), BM_CLICK, 0, 0);
        Serve();
    }
};
