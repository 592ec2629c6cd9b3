// Pages that show more than their rows say.

#include <fstream>

#include "platform/system/registry.h"
#include "platform/system/shell.h"
#include "platform/window/drawing.h"
#include "tests/pages/page_fixture.h"

using testing::ElementsAre;

using ServicePages = PageTest;

// The device reports the bits of one list in two bytes, one after the other.
TEST_F(ServicePages, ShowEveryBitOfAStatus) {
    constexpr int kList = 6096;
    constexpr COLORREF kMarked = RGB(255, 255, 255);
    constexpr DWORD kOwnByte = 850, kOtherByte = 853;
    Connect();
    const Page page = Open("menu_s_geraetezustand", true);
    // The list is checked by what it draws: the texts in the marking colour are the bits shown as
    // set, in the order of drawing.
    const auto marked = [&] {
        std::vector<std::string> names;
        for (const DrawItem& item : DrawingOf(GetWindow(page.Control(kList), GW_CHILD)))
            if (item.kind == DrawItem::Kind::Text && item.colour == kMarked)
                names.push_back(ToUtf8(item.text));
        return names;
    };
    SetOnlineValueInt(parameters, 0x45, kOwnByte);
    EXPECT_THAT(marked(), ElementsAre("Software error"));
    // Just the second byte arrives now. The name marked for the first must stay, so a new byte may
    // not reset the rest of the list.
    SetOnlineValueInt(parameters, 0x41, kOtherByte);
    EXPECT_THAT(marked(), ElementsAre("Software error", "Terminal module defective"));
}

// Every answer of the device tells its status, so bits that are not set are known.
TEST_F(ServicePages, KnowTheStatusThatComesWithEveryAnswer) {
    constexpr COLORREF kKnown = RGB(0, 0, 0);
    Connect();
    const Page page = OpenOnline("menu_s_device_reset");
    const DrawList drawn = DrawingOf(GetWindow(page.Control(4358), GW_CHILD));
    // Without this count an empty drawing would pass the loop below.
    EXPECT_EQ(drawn.size(), 8u);
    for (const DrawItem& item : drawn) EXPECT_EQ(item.colour, kKnown) << ToUtf8(item.text);
}

TEST_F(ServicePages, OpenTheManualOfTheDeviceInTheUsersLanguage) {
    constexpr UINT kNotOpened = 6873;
    std::vector<std::string> opened;
    // Takes the place of the real opener, so no viewer starts, and notes the file name without its
    // folder. It refers to a local list, which is why it is removed before the test ends.
    SetShellOpener([&](const std::string& path) {
        opened.push_back(std::filesystem::path(path).filename());
        return true;
    });
    Configure(kDv7);
    // No folder is registered yet, so the page has to say that it could not open the manual.
    Open("menu_s_ident_handbuch");
    EXPECT_THAT(TakeMessages(), ElementsAre(kNotOpened)) << "no folder";

    const std::filesystem::path folder = testing::TempDir() + "manuals";
    std::filesystem::create_directories(folder);
    // An empty file is enough, since nothing reads it here.
    std::ofstream(folder / "BA_085_Dv7730__Corvalt.pdf");
    HKEY key = nullptr;
    RegCreateKeyExA(HKEY_LOCAL_MACHINE, (std::string(dn7::Profile().registryKey) + "\\Files").c_str(), 0,
                    nullptr, 0, KEY_WRITE, nullptr, &key, nullptr);
    const std::string text = folder.string();
    // The length of a REG_SZ value includes the closing null, hence the one added.
    RegSetValueExA(key, "DocumentsPath", 0, REG_SZ, reinterpret_cast<const BYTE*>(text.c_str()),
                   static_cast<DWORD>(text.size() + 1));
    RegCloseKey(key);
    VARIANT_BOOL done = VARIANT_FALSE;
    // 1031 is German. The page is opened again after this, and the file it picks depends on the
    // language.
    dtm.dtm->SetLanguage(1031, &done);
    Open("menu_s_ident_handbuch");
    EXPECT_THAT(opened, ElementsAre("BA_085_Dv7730__Corvalt.pdf"));
    SetShellOpener(nullptr);
    std::filesystem::remove_all(folder);
}
