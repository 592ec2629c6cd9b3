/*
 * Hosts display controls in a window and reads back what they have drawn. SetUp points the
 * platform at a folder of its own before it registers the display library there; Show then creates
 * a host window, In gets an interface of the control inside, and Drawn, Texts and Filled look at
 * its drawing. TearDown destroys the windows first and then asks the library whether an object is
 * left, so derived fixtures must release their interfaces before they call it.
 */
#pragma once

// Displays in the windows of a dialog, and what they draw.

#include <dlfcn.h>

#include <filesystem>

#include "platform/window/drawing.h"
#include "platform/window/hosting.h"
#include "tests/platform/window_fixture.h"
#include "toolkit/include/interfaces/Displays.h"

class DisplayTest : public WindowTest {
protected:
    static constexpr char kLibrary[] = LIBRARY_FOLDER "/TervinDisplays.so";

    void SetUp() override {
        setenv("PLATFORM_ROOT", m_root.c_str(), 1);
        CoInitialize(nullptr);
        ASSERT_EQ(RegisterLibrary(kLibrary), S_OK);
        WindowTest::SetUp();
    }
    void TearDown() override {
        WindowTest::TearDown();
        // RTLD_NOLOAD finds the library already in memory instead of loading a fresh copy, whose
        // object count would say nothing.
        void* library = dlopen(kLibrary, RTLD_NOW | RTLD_NOLOAD);
        const auto canUnload = reinterpret_cast<HRESULT (*)()>(dlsym(library, "DllCanUnloadNow"));
        EXPECT_EQ(canUnload(), S_OK) << "a display is still alive";
        dlclose(library);
        CoUninitialize();
        unsetenv("PLATFORM_ROOT");
        std::filesystem::remove_all(m_root);
    }

    HWND Show(const CLSID& display, int width, int height) {
        // AtlAxWin takes the title of the window as the control to create, hence the CLSID as
        // text.
        return CreateWindowExA(0, "AtlAxWin", GuidToText(display, true).c_str(), WS_CHILD | WS_VISIBLE, 0, 0,
                               width, height, m_hWnd, 100, nullptr, nullptr);
    }
    template <class Interface>
    static CComPtr<Interface> In(HWND host) {
        CComPtr<IUnknown> control;
        EXPECT_EQ(AtlAxGetControl(host, &control), S_OK);
        return CComQIPtr<Interface>(control);
    }

    // The control draws in its own window, the child of the host.
    static DrawList Drawn(HWND host) { return DrawingOf(GetWindow(host, GW_CHILD)); }
    static std::vector<std::string> Texts(HWND host) {
        std::vector<std::string> texts;
        for (const DrawItem& item : Drawn(host))
            if (item.kind == DrawItem::Kind::Text) texts.push_back(ToUtf8(item.text));
        return texts;
    }
    static std::vector<RECT> Filled(HWND host, COLORREF colour) {
        std::vector<RECT> places;
        for (const DrawItem& item : Drawn(host))
            if (item.kind == DrawItem::Kind::Rectangle && item.colour == colour) places.push_back(item.place);
        return places;
    }

private:
    // The process id keeps test programs that run at the same time out of each other's folder.
    const std::string m_root = testing::TempDir() + "displays_" + std::to_string(getpid());
};

inline constexpr COLORREF kRed = RGB(255, 0, 0);
inline constexpr COLORREF kBlue = RGB(0, 0, 255);
inline constexpr COLORREF kGrey = RGB(128, 128, 128);
