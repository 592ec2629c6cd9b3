// The window of a Dn7's pages. Aims on an idle core: opened offline within 50 ms, another page within 8 ms, a
// live value on all open pages in under 1 ms; an hour of live values does not grow the memory.

#include <benchmark/benchmark.h>
#include <malloc.h>

#include <set>

#include "bench/connected.h"
#include "platform/window/controls.h"
#include "platform/window/hosting.h"
#include "toolkit/functions/FunctionMenu.h"
#include "toolkit/include/EDD/EDD_Functions.h"

namespace {

constexpr LONG kOffline = 2, kOnline = 3;
constexpr int kTree = 1205;
constexpr DWORD kPressure = 284, kCurrentPage = 10115;

void Serve() {
    MSG message;
    while (PeekMessageA(&message, nullptr, 0, 0, PM_REMOVE)) HandleMessage(message);
}

HWND Find(HWND parent, int id) {
    for (HWND child = GetWindow(parent, GW_CHILD); child; child = GetWindow(child, GW_HWNDNEXT)) {
        if (GetDlgCtrlID(child) == id) return child;
        if (const HWND found = Find(child, id)) return found;
    }
    return nullptr;
}

// The window on a configured DTM.
class Opened {
public:
    explicit Opened(DtmInstance& dtm, LONG function = kOffline) {
        m_window = CreateWindowExA(WS_EX_CONTROLPARENT, "Window", "", WS_POPUP | WS_VISIBLE, 0, 0, 900, 700,
                                   nullptr, 0, nullptr, nullptr);
        const HWND host =
            CreateWindowExA(0, "AtlAxWin", "TervinDn7DTM.OnlineParameterize", WS_CHILD | WS_VISIBLE, 0, 0,
                            900, 700, m_window, 0, nullptr, nullptr);
        CComPtr<IUnknown> control;
        AtlAxGetControl(host, &control);
        m_control = CComQIPtr<IDtmActiveXControl>(control);
        VARIANT_BOOL done = VARIANT_FALSE;
        if (m_control) m_control->Init(CComBSTR(u"A1"), CreateFunctionCallDoc(function), dtm.dtm, &done);
        if (!done) std::abort();
        Serve();
    }
    ~Opened() {
        VARIANT_BOOL done = VARIANT_FALSE;
        m_control->PrepareToRelease(&done);
        m_control.Release();
        DestroyWindow(m_window);
    }

    void ShowNextPage() {
        const HWND tree = Find(m_window, kTree);
        const auto next = [&](WPARAM relation, LRESULT item) {
            return SendMessageA(tree, TVM_GETNEXTITEM, relation, item);
        };
        LRESULT item = next(TVGN_CARET, 0);
        SendMessageA(tree, TVM_EXPAND, TVE_EXPAND, item);
        item = next(TVGN_NEXTVISIBLE, item);
        SendMessageA(tree, TVM_SELECTITEM, TVGN_CARET, item ? item : next(TVGN_FIRSTVISIBLE, 0));
        Serve();
    }

private:
    HWND m_window;
    CComPtr<IDtmActiveXControl> m_control;
};

struct Device {
    Device() {
        BenchFrame& frame = BenchFrame::Get();
        if (FAILED(RegisterLibrary(LIBRARY_FOLDER "/TervinDisplays.so"))) std::abort();
        dtm = frame.Instances(1).front();
        if (!dtm.CreateConfigured()) std::abort();
    }
    ~Device() {
        dtm.PrepareToRelease();
        BenchFrame::Get().container->Take();
    }
    DtmInstance dtm;
};

void OpenOffline(benchmark::State& state) {
    Device device;
    for (auto _ : state) {
        auto opened = std::make_unique<Opened>(device.dtm);
        state.PauseTiming();
        opened.reset();
        state.ResumeTiming();
    }
}

void ShowAnotherPage(benchmark::State& state) {
    Device device;
    Opened opened(device.dtm);
    const auto parameters = device.dtm.As<IqoFdtParameterHandler4>();
    std::set<LONG> shown;
    for (auto _ : state) {
        opened.ShowNextPage();
        shown.insert(GetParamValueInt(parameters, kCurrentPage));
    }
    state.counters["pages"] = static_cast<double>(shown.size());
}

void ShowLiveValue(benchmark::State& state) {
    Device device;
    Opened opened(device.dtm);
    const auto parameters = device.dtm.As<IqoFdtParameterHandler4>();
    float value = 0;
    for (auto _ : state) {
        SetOnlineValueFloat(parameters, ++value, kPressure);
        Serve();
    }
}

double HeapBytes() {
    return static_cast<double>(mallinfo2().uordblks);
}

// Online, with a page open that reads the pressure every two seconds.
void KeepLiveValuesForAnHour(benchmark::State& state) {
    constexpr LONG kPressureValues = 31;  // page
    constexpr DWORD kMinute = 60'000;
    Connected connected;
    if (!connected.done) return state.SkipWithError("the DTM does not go online");
    Opened opened(connected.dtm, kOnline);
    ScriptedFrame& frame = *BenchFrame::Get().container;
    const auto parameters = connected.dtm.As<IqoFdtParameterHandler4>();
    while (GetParamValueInt(parameters, kCurrentPage) != kPressureValues) opened.ShowNextPage();
    PlatformClock::SetSpeed(200);
    const auto live = [&](DWORD time) {
        frame.WaitFor("nothing more", time);
        frame.Take();
        return HeapBytes();
    };
    const double before = live(10 * kMinute);
    connected.exchanges = 0;
    for (auto _ : state) state.counters["growth in bytes"] = live(60 * kMinute) - before;
    state.counters["exchanges"] = connected.exchanges;
    PlatformClock::SetSpeed(1);
}

BENCHMARK(OpenOffline)->Unit(benchmark::kMillisecond);
BENCHMARK(ShowAnotherPage)->Unit(benchmark::kMillisecond);
BENCHMARK(ShowLiveValue)->Unit(benchmark::kMicrosecond);
BENCHMARK(KeepLiveValuesForAnHour)->Iterations(1);

}  // namespace
