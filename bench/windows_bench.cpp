// Making and closing the dialogs of a whole user interface, and a text that is set and notified. Aims: below
// 20 ms for 58 dialogs with 1000 windows, below 2 us for a text.

#include <benchmark/benchmark.h>

#include <array>

#include "platform/platform.h"
#include "platform/window/controls.h"
#include "platform/window/dialog.h"

namespace {

constexpr int kDialogs = 58;
// Row 7 fills items 14 and 15, and its field has the id 4007.
constexpr int kRows = 8;  // label and field

// Both the items and the template are static, so the template handed to AddModuleDialogs, and the
// items it was made from, outlive each Frame.
const DialogTemplate& Page() {
    static const auto items = [] {
        std::array<DialogItem, 2 * kRows> rows{};
        for (int row = 0; row < kRows; ++row) {
            const auto at = static_cast<std::size_t>(2 * row);
            rows[at] = {"Static", -1, "Label", WS_VISIBLE, 10, 20 * row, 90, 12};
            rows[at + 1] = {"Edit", 4000 + row, "", WS_VISIBLE | WS_TABSTOP, 130, 20 * row, 100, 12};
        }
        return rows;
    }();
    static const DialogTemplate page{1, 322, 137, 0x40000040, items};
    return page;
}

struct Frame : WindowOwner {
    Frame() {
        CoInitialize(nullptr);
        // Only the address counts. It serves as the module's handle, is the same for each Frame,
        // and ties the dialogs added here to the later calls of CreateDialogParamA.
        static int module;
        instance = &module;
        AddModuleDialogs(instance, {&Page(), 1});
        const RECT place{0, 0, 800, 600};
        Create("#32770", nullptr, &place, "", WS_POPUP | WS_VISIBLE);
    }
    ~Frame() override {
        DestroyWindow(m_hWnd);
        CoUninitialize();
    }
    HINSTANCE instance;
};

void OpenAndCloseAllDialogs(benchmark::State& state) {
    Frame frame;
    for (auto _ : state) {
        HWND dialogs[kDialogs];
        // All 58 dialogs are open together before the first one closes, as in a whole user
        // interface, so a pass also covers work that grows with the number of windows.
        for (HWND& dialog : dialogs) dialog = CreateDialogParamA(frame.instance, 1, frame.m_hWnd, nullptr, 0);
        for (const HWND dialog : dialogs) DestroyWindow(dialog);
    }
    // Each dialog counts itself and its 16 items: 58 * 17 = 986 windows.
    state.counters["windows"] = kDialogs * (1 + 2 * kRows);
}

void SetText(benchmark::State& state) {
    Frame frame;
    const HWND dialog = CreateDialogParamA(frame.instance, 1, frame.m_hWnd, nullptr, 0);
    // The field of the last row, looked up before the loop so that only setting the text is timed.
    const HWND edit = GetDlgItem(dialog, 4000 + kRows - 1);
    for (auto _ : state) SetWindowTextA(edit, "1013.250");
}

BENCHMARK(OpenAndCloseAllDialogs)->Unit(benchmark::kMillisecond);
BENCHMARK(SetText)->Unit(benchmark::kNanosecond);

}  // namespace
