#pragma once

// Pages of the Dn7 in a window, bound to a DTM.

#include "Tervin Dn7/interfaces.h"
#include "tests/dn7/device_fixture.h"
#include "tests/toolkit/fixtures/PagesOf.h"

class PageTest : public PagesOf<Dn7Test, IOnlineParameterize> {
protected:
    PageTest() : PagesOf(dn7::PageClasses()) {}

    // With the values that it reads from the device first.
    Page OpenOnline(const char* word) {
        constexpr DWORD kReadingEnded = 0x9FFFFFFF;
        const Page page = Open(word, true);
        const std::vector<DWORD>& notices = page.site->notices;
        for (int i = 0; i < 10000 && std::ranges::find(notices, kReadingEnded) == notices.end(); ++i)
            Pause(100);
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
