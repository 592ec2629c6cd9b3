// The window of a Dn7's pages. Aims on an idle core: opened offline within 50 ms, another page within 8 ms, a
// live value on all open pages in under 1 ms; an hour of live values does not grow the memory.

#include <benchmark/benchmark.h>
#include <malloc.h>

#include <set>

#include "bench/connected.h"
#include "bench/opened.h"
#include "toolkit/include/EDD/EDD_Functions.h"

namespace {

// Parameter ids, not values: the pressure that is set and the page that is open.
constexpr DWORD kPressure = 284, kCurrentPage = 10115;

// A configured DTM without a channel, for the benchmarks that need no device.
struct Device {
    Device() {
        dtm = BenchFrame::Get().Instances(1).front();
        if (!dtm.CreateConfigured()) std::abort();
    }
    ~Device() {
        dtm.PrepareToRelease();
        // Takes the notices out of the shared frame, so the next benchmark does not find them.
        BenchFrame::Get().container->Take();
    }
    DtmInstance dtm;
};

void OpenOffline(benchmark::State& state) {
    Device device;
    for (auto _ : state) {
        auto opened = std::make_unique<Opened>(device.dtm);
        state.PauseTiming();
        // Closing the window happens while the timer is paused, so the figure is for opening
        // alone.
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
        // A set, so pages met again after the tree has started over count once. The counter would
        // stay at 1 if the page did not change.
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
        // The value grows by one each time, so the pages get a new number to show and not a
        // repeat.
        SetOnlineValueFloat(parameters, ++value, kPressure);
        Serve();
    }
}

// Bytes in use on the heap, without the freed ones that the allocator keeps.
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
    constexpr DWORD kSpeed = 200;
    // The clock runs 200 times as fast while WaitFor counts real time: an hour takes 3,600,000 /
    // 200 = 18,000 ms.
    PlatformClock::SetSpeed(kSpeed);
    const auto live = [&](DWORD time) {
        frame.WaitFor("nothing more", time / kSpeed);
        // Notices gathered by the frame would otherwise be counted as growth.
        frame.Take();
        return HeapBytes();
    };
    // Ten minutes come first, so that what is filled once and then kept does not look like growth.
    const double before = live(10 * kMinute);
    connected.exchanges = 0;
    for (auto _ : state) state.counters["growth in bytes"] = live(60 * kMinute) - before;
    state.counters["exchanges"] = connected.exchanges;
    // The speed holds for the whole program, so it is set back for whatever runs next.
    PlatformClock::SetSpeed(1);
}

BENCHMARK(OpenOffline)->Unit(benchmark::kMillisecond);
BENCHMARK(ShowAnotherPage)->Unit(benchmark::kMillisecond);
BENCHMARK(ShowLiveValue)->Unit(benchmark::kMicrosecond);
BENCHMARK(KeepLiveValuesForAnHour)->Iterations(1);

}  // namespace
