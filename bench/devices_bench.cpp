// Many devices in one frame, each on a line of its own that needs 400 ms for an exchange, as a real one does.
// No device waits for another: all uploads together take about as long as one, and another device is not
// slower while they run.

#include <benchmark/benchmark.h>
#include <malloc.h>

#include <ctime>

#include "bench/connected.h"
#include "bench/opened.h"

namespace {

constexpr DWORD kTimePerExchange = 400;
constexpr DWORD kLongestUpload = 600'000;

using Devices = std::vector<std::unique_ptr<Connected>>;
using Clock = std::chrono::steady_clock;

double HeapBytes() {
    return static_cast<double>(mallinfo2().uordblks);
}

double Seconds(Clock::time_point since) {
    return std::chrono::duration<double>(Clock::now() - since).count();
}

Devices Connect(int64_t count) {
    Devices devices;
    for (int64_t i = 0; i < count; ++i) devices.push_back(std::make_unique<Connected>());
    BenchFrame::Get().container->WaitFor("nothing more", 2000);  // the device checks
    for (const auto& device : devices) device->timePerExchange = kTimePerExchange;
    return devices;
}

void AskForUploads(Devices& devices) {
    BenchFrame::Get().container->Take();
    for (const auto& device : devices) {
        VARIANT_BOOL accepted = VARIANT_FALSE;
        device->dtm.As<IDtmOnlineParameter>()->UploadRequest(CComBSTR(u"transfer"), CComBSTR(u"/FDT"),
                                                             &accepted);
        if (!accepted) std::abort();
    }
}

// False when one has failed.
bool AwaitUploads(const Devices& devices) {
    ScriptedFrame& frame = *BenchFrame::Get().container;
    size_t finished = 0;
    while (finished < devices.size()) {
        if (!frame.WaitFor("OnUploadFinished", kLongestUpload)) return false;
        for (const std::string& notice : frame.Take()) {
            if (!notice.starts_with("OnUploadFinished")) continue;
            if (!notice.ends_with("-1)")) return false;
            ++finished;
        }
    }
    return true;
}

double TimeOfUploads(Devices& devices) {
    const auto begin = Clock::now();
    AskForUploads(devices);
    return AwaitUploads(devices) ? Seconds(begin) : 0;
}

double TimeOfOneUpload() {
    static const double time = [] {
        Devices one = Connect(1);
        return TimeOfUploads(one);
    }();
    return time;
}

// `limit`: how many times as long as one.
void UploadsAtOnce(benchmark::State& state, double limit) {
    const double one = TimeOfOneUpload();
    Devices devices = Connect(state.range(0));
    for (auto _ : state) {
        const std::clock_t begin = std::clock();
        const double heap = HeapBytes();
        const double all = TimeOfUploads(devices);
        if (all == 0) return state.SkipWithError("an upload failed");
        state.counters["times_one"] = all / one;
        state.counters["core"] = static_cast<double>(std::clock() - begin) / CLOCKS_PER_SEC / all;
        state.counters["growth_each"] = (HeapBytes() - heap) / static_cast<double>(devices.size());
    }
    state.counters["limit"] = limit;
}

// What each upload leaves behind, after the first ones have filled what is kept.
void UploadsAgain(benchmark::State& state) {
    constexpr int kFirst = 10;
    Devices devices = Connect(state.range(0));
    for (const auto& device : devices) device->timePerExchange = 0;
    int uploads = -kFirst;
    double heap = 0;
    for (auto _ : state) {
        if (uploads++ == 0) heap = HeapBytes();
        if (TimeOfUploads(devices) == 0) return state.SkipWithError("an upload failed");
    }
    state.counters["growth_each"] = (HeapBytes() - heap) / static_cast<double>(devices.size()) / uploads;
}

// The status and a window of another device, alone and while others upload.
void AnotherDevice(benchmark::State& state) {
    Devices another = Connect(1);
    const auto use = [&] {
        const auto begin = Clock::now();
        CComBSTR status;
        another.front()->dtm.As<IDtmOnlineDiagnosis>()->GetDeviceStatus(&status);
        const Opened opened(another.front()->dtm, kOnline);
        if (!status.Length()) std::abort();
        return Seconds(begin);
    };
    use();
    const double alone = use();
    Devices devices = Connect(state.range(0));
    for (auto _ : state) {
        AskForUploads(devices);
        BenchFrame::Get().container->WaitFor("nothing more", 5 * kTimePerExchange);
        state.counters["times_alone"] = use() / alone;
        if (!AwaitUploads(devices)) state.SkipWithError("an upload failed");
    }
    state.counters["limit"] = 1.1;
}

}  // namespace

BENCHMARK_CAPTURE(UploadsAtOnce, few, 1.1)->Arg(30)->Iterations(1)->UseRealTime();
BENCHMARK_CAPTURE(UploadsAtOnce, many, 1.5)->Arg(300)->Iterations(1)->UseRealTime();
BENCHMARK(UploadsAgain)->Arg(1)->Arg(30)->Iterations(210)->UseRealTime();
BENCHMARK(AnotherDevice)->Arg(30)->Iterations(1)->UseRealTime();
