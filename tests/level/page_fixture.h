#pragma once

// Pages of the Level library in a window, bound to a DTM.

#include "Tervin Dq7 Level/interfaces.h"
#include "tests/level/device_fixture.h"
#include "tests/toolkit/fixtures/PagesOf.h"

class LevelPageTest : public PagesOf<LevelTest, IOnlineParameterize> {
protected:
    static constexpr DWORD kReadingEnded = 0x9FFFFFFF;

    LevelPageTest() : PagesOf(level::PageClasses()) {}

    // Once it has read its values.
    Page OpenOnline(std::string_view word) {
        const Page page = Open(word, true);
        WaitUntilRead(page);
        return page;
    }
    void WaitUntilRead(const Page& page) {
        for (int i = 0; i < 500 && !std::ranges::count(page.site->notices, kReadingEnded); ++i) Pause(10);
        EXPECT_THAT(page.site->notices, testing::Contains(kReadingEnded));
        page.site->notices.clear();
    }
    void Click(const Page& page, int button) {
        SendMessageA(page.Control(button), BM_CLICK, 0, 0);
        Serve();
    }
};
