/*
 * Saves windows as pictures and checks their bytes or pixels. Picture writes a window to a
 * temporary file and reads it back as bytes, and Image decodes those bytes for tests that look at
 * single pixels. The tests cover repeatable output, grey text of disabled controls, the drawing
 * order of overlapping controls, and failure without a window or a usable path.
 */
#include <QImage>
#include <filesystem>
#include <fstream>

#include "frame/view/View.h"
#include "platform/window/drawing.h"
#include "tests/platform/window_fixture.h"

namespace {

class PicturesTest : public WindowTest {
protected:
    // The windows go first and the view that shows them is stopped after that.
    void TearDown() override {
        WindowTest::TearDown();
        StopView();
    }

    QImage Image() {
        const std::string bytes = Picture(m_hWnd);
        return QImage::fromData(reinterpret_cast<const uchar*>(bytes.data()), static_cast<int>(bytes.size()));
    }

    std::string Picture(HWND window) {
        // The process id keeps test runs at the same time from overwriting each other's file.
        const auto file =
            std::filesystem::temp_directory_path() / ("picture_" + std::to_string(getpid()) + ".png");
        // A failed save gives an empty string, which Image turns into a null image.
        if (!SavePicture(window, file)) return {};
        std::ifstream in(file, std::ios::binary);
        std::string bytes(std::istreambuf_iterator<char>(in), {});
        std::filesystem::remove(file);
        return bytes;
    }
};

TEST_F(PicturesTest, AreEqualUntilSomethingChanges) {
    const HWND edit = Add("Edit", 1, 0, "1013.25");
    SetFocus(edit);
    const std::string first = Picture(m_hWnd);
    ASSERT_FALSE(first.empty());
    EXPECT_EQ(Picture(m_hWnd), first);
    ShowWindow(m_hWnd, SW_HIDE);
    // Focus is set again so that both pictures show the edit in the same state, and hiding the
    // window is the only difference.
    SetFocus(edit);
    EXPECT_EQ(Picture(m_hWnd), first);
    SetWindowTextA(edit, "1013.26");
    EXPECT_NE(Picture(m_hWnd), first);
}

// Texts of disabled controls are grey, of all kinds that have some.
TEST_F(PicturesTest, ShowWhatIsDisabled) {
    // Finds the darkest pixel in a strip inside the control's text, where 0 is black and 255 is
    // white.
    const auto darkest = [this] {
        const QImage image = Image();
        int grey = 255;
        for (int y = 15; y < 27; ++y)
            for (int x = 30; x < 90; ++x) grey = std::min(grey, qGray(image.pixel(x, y)));
        return grey;
    };
    const std::pair<const char*, DWORD> controls[] = {{"Static", SS_LEFTNOWORDWRAP | SS_CENTERIMAGE},
                                                      {"Edit", 0},
                                                      {"Button", BS_PUSHBUTTON},
                                                      {"Button", BS_AUTOCHECKBOX}};
    for (const auto& [name, style] : controls) {
        SCOPED_TRACE(name);
        const HWND control = Add(name, 1, style, "MMMMMMM");
        EXPECT_LT(darkest(), 60);
        EnableWindow(control, FALSE);
        EXPECT_GT(darkest(), 100);
        // The next control takes the same place and id, so the old one must be gone before it is
        // drawn.
        DestroyWindow(control);
    }
}

// A page makes them last, and some of its neighbours are wide.
TEST_F(PicturesTest, ShowIconsAboveTheirNeighbours) {
    Add("RichEdit20A", 1, 0, "", {10, 10, 110, 60});
    // The icon lies wholly inside the edit above and is created after it, so its corner pixel at
    // 20, 20 shows which of the two was drawn on top.
    const HWND icon = Add("Static", 0, SS_ICON, "", {20, 20, 36, 36});
    const auto file = std::filesystem::temp_directory_path() / ("red_" + std::to_string(getpid()) + ".bmp");
    const char onePixel[] =
        "BM\x3A\0\0\0\0\0\0\0\x36\0\0\0\x28\0\0\0\1\0\0\0\1\0\0\0\1\0\x18\0\0\0\0\0\0\0\0\0"
        "\0\0\0\0\0\0\0\0\0\0\0\0\0\0\0\0\0\0\xFF";
    std::ofstream(file, std::ios::binary).write(onePixel, sizeof onePixel);
    const HGDIOBJ red = LoadImageA(nullptr, file.c_str(), IMAGE_BITMAP, 0, 0, LR_LOADFROMFILE);
    // The bitmap is in memory by now and no longer needs its file.
    std::filesystem::remove(file);
    SendMessageA(icon, STM_SETIMAGE, IMAGE_ICON, reinterpret_cast<LPARAM>(red));
    EXPECT_EQ(Image().pixelColor(20, 20), QColor(255, 0, 0));
    DeleteObject(red);
}

TEST_F(PicturesTest, OfNoWindowAndToNoPlaceFail) {
    EXPECT_FALSE(SavePicture(nullptr, "none.png"));
    EXPECT_FALSE(SavePicture(m_hWnd, "/no/such/folder/picture.png"));
}

}  // namespace
