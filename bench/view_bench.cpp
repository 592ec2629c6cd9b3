// What the view costs the windows' thread. Aims: below 50 ms for opening a page, below 16 ms for showing 100
// changed values.

#include <benchmark/benchmark.h>

#include <QApplication>

#include "frame/view/Surface.h"
#include "frame/view/View.h"
#include "platform/window/controls.h"
#include "platform/window/dialog.h"

namespace {

// The count of fields on a page and also the highest field id, since the ids run from 1 to 100.
constexpr int kValues = 100;

// The order of both ends matters: the surface is made on an existing window, after COM and the
// view have started. The destructor goes backwards, dropping the surface while its window still
// lives. The pages are children of that window, so DestroyWindow takes them along.
struct Frame : WindowOwner {
    Frame() {
        CoInitialize(nullptr);
        const RECT place{0, 0, 800, 700};
        Create("#32770", nullptr, &place, "", WS_POPUP | WS_VISIBLE);
        StartView();
        surface = std::make_unique<Surface>(m_hWnd);
        for (HWND& page : pages) page = MakePage();
        surface->show();
        Show();
    }
    ~Frame() override {
        surface.reset();
        DestroyWindow(m_hWnd);
        StopView();
        CoUninitialize();
    }

    HWND MakePage() {
        const HWND page =
            CreateWindowExA(0, "#32770", "", WS_CHILD, 0, 0, 800, 700, m_hWnd, 0, nullptr, nullptr);
        for (int i = 0; i < kValues; ++i) {
            // Four pairs to a row: i = 99 gives x = 600 and y = 600, still inside the 800 by 700
            // page.
            const int x = i % 4 * 200, y = i / 4 * 25;
            CreateWindowExA(0, "Static", "Pressure", WS_CHILD | WS_VISIBLE, x, y, 80, 20, page, 0, nullptr,
                            nullptr);
            // Ids start at 1 because the labels have id 0, so GetDlgItem with i + 1 finds a field
            // and not a label.
            CreateWindowExA(WS_EX_CLIENTEDGE, "Edit", "1013.25", WS_CHILD | WS_VISIBLE, x + 85, y, 100, 20,
                            page, static_cast<UINT_PTR>(i + 1), nullptr, nullptr);
        }
        return page;
    }
    void Show() {
        surface->Copy();
        surface->repaint();
    }

    std::unique_ptr<Surface> surface;
    HWND pages[2];
};

void OpenPage(benchmark::State& state) {
    Frame frame;
    int shown = 0;
    for (auto _ : state) {
        // The first pass hides page 0, which was never shown, and shows page 1. From then on the
        // two really swap.
        ShowWindow(frame.pages[shown], SW_HIDE);
        shown = 1 - shown;
        ShowWindow(frame.pages[shown], SW_SHOW);
        frame.Show();
    }
}

void ShowChangedValues(benchmark::State& state) {
    Frame frame;
    ShowWindow(frame.pages[0], SW_SHOW);
    frame.Show();
    for (auto _ : state) {
        for (int i = 0; i < kValues; ++i) SetWindowTextA(GetDlgItem(frame.pages[0], i + 1), "1013.26");
        frame.Show();
    }
}

BENCHMARK(OpenPage)->Unit(benchmark::kMillisecond);
BENCHMARK(ShowChangedValues)->Unit(benchmark::kMillisecond);

}  // namespace
