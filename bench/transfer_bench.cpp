// What a whole upload or download costs beside the line's own time: the transmitter answers at once, so all
// that is measured is the DTM. Live values: what 100 instances use that look at their device every 2 seconds.

#include <benchmark/benchmark.h>

#include <ctime>

#include "bench/connected.h"

namespace {

constexpr double kLineTimePerExchange = 0.4;  // seconds, on a real line

using TransferRequest = HRESULT (IDtmOnlineParameter::*)(BSTR, BSTR, VARIANT_BOOL*);

void Transfer(benchmark::State& state, TransferRequest request, const char* finished) {
    Connected connected;
    ScriptedFrame& frame = *BenchFrame::Get().container;
    const auto transfers = connected.dtm.As<IDtmOnlineParameter>();
    const CComBSTR id(u"transfer"), all(u"/FDT");
    const auto run = [&] {
        frame.Take();
        VARIANT_BOOL accepted = VARIANT_FALSE;
        return (transfers.p->*request)(id, all, &accepted) == S_OK && accepted && frame.WaitFor(finished);
    };
    if (!connected.done || !run()) return state.SkipWithError("the DTM refused the transfer");
    connected.exchanges = 0;
    for (auto _ : state) run();
    const double each = connected.exchanges / static_cast<double>(state.iterations());
    state.counters["exchanges"] = each;
    state.counters["line_time"] = each * kLineTimePerExchange;
}

void Upload(benchmark::State& state) {
    Transfer(state, &IDtmOnlineParameter::UploadRequest, "OnUploadFinished");
}
void Download(benchmark::State& state) {
    Transfer(state, &IDtmOnlineParameter::DownloadRequest, "OnDownloadFinished");
}

// The share of one core that all instances use together.
void LiveValues(benchmark::State& state) {
    constexpr DWORD kPressure = 10446, kInterval = 2000, kMeasured = 10000;
    const std::array wanted{SParamUpdateInfo(kPressure, kInterval)};
    std::vector<std::unique_ptr<Connected>> instances;
    for (int64_t n = 0; n < state.range(0); ++n) instances.push_back(std::make_unique<Connected>());
    ScriptedFrame& frame = *BenchFrame::Get().container;
    for (const auto& instance : instances) {
        instance->dtm.As<IqoFdtBaseDTM>()->SetParameterUpdateList(CComBSTR(u"page"), wanted);
        instance->exchanges = 0;
    }
    frame.WaitFor("nothing more", kInterval);
    for (auto _ : state) {
        const std::clock_t start = std::clock();
        frame.WaitFor("nothing more", kMeasured);
        state.counters["core"] =
            static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC * 1000 / kMeasured;
    }
    double exchanges = 0;
    for (const auto& instance : instances) exchanges += instance->exchanges;
    state.counters["exchanges"] = exchanges / static_cast<double>(state.range(0));
    state.counters["limit"] = 0.1;
}

}  // namespace

BENCHMARK(Upload)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(Download)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(LiveValues)->Arg(100)->Iterations(1);
