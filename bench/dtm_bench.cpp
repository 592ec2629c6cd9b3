// What DTM objects with the real dictionary cost a frame that has many of them: time and memory to create
// one, a whole life without a device, and what they use while nothing happens.

#include <benchmark/benchmark.h>
#include <malloc.h>
#include <unistd.h>

#include <ctime>
#include <filesystem>
#include <fstream>

#include "Tervin Dn7/Profile.h"
#include "tests/toolkit/fixtures/DtmInstance.h"

namespace {

// A frame with a registry of its own, for the whole program.
class Frame {
public:
    static Frame& Get() {
        static Frame frame;
        return frame;
    }
    ~Frame() {
        container.Release();
        CoUninitialize();
        std::filesystem::remove_all(m_root);
    }

    // So many DTMs, not created yet.
    std::vector<DtmInstance> Instances(int64_t count) {
        std::vector<DtmInstance> instances;
        for (int64_t i = 0; i < count; ++i)
            instances.emplace_back(CLSID_Tervin_Dn7, container,
                                   (u"PT " + ToUtf16(std::to_string(i))).c_str());
        return instances;
    }

    CComPtr<ScriptedFrame> container;

private:
    Frame() {
        setenv("PLATFORM_ROOT", m_root.c_str(), 1);
        CoInitialize(nullptr);
        if (FAILED(RegisterLibrary(LIBRARY_FOLDER "/TervinDn7DTM.so"))) std::abort();
        container = ScriptedFrame::Create();
    }

    const std::filesystem::path m_root =
        std::filesystem::temp_directory_path() / ("dtm_bench_" + std::to_string(getpid()));
};

double ProcessorSeconds() {
    timespec time;
    clock_gettime(CLOCK_PROCESS_CPUTIME_ID, &time);
    return time.tv_sec + time.tv_nsec * 1e-9;
}

double ResidentBytes() {
    malloc_trim(0);
    long total = 0, resident = 0;
    std::ifstream("/proc/self/statm") >> total >> resident;
    return static_cast<double>(resident) * sysconf(_SC_PAGESIZE);
}

void Require(benchmark::State& state, bool done) {
    if (!done) state.SkipWithError("a DTM refused a call");
}

// Time is for all objects together; the counters are for one.
void Report(benchmark::State& state) {
    state.counters["each"] =
        benchmark::Counter(static_cast<double>(state.range(0)),
                           benchmark::Counter::kIsIterationInvariantRate | benchmark::Counter::kInvert);
}

void CreateAndRelease(benchmark::State& state) {
    Frame& frame = Frame::Get();
    for (auto _ : state) {
        std::vector<DtmInstance> instances = frame.Instances(state.range(0));
        for (DtmInstance& instance : instances) Require(state, instance.Create());
    }
    Report(state);
}

void LiveOffline(benchmark::State& state) {
    Frame& frame = Frame::Get();
    for (auto _ : state) {
        std::vector<DtmInstance> instances = frame.Instances(state.range(0));
        for (DtmInstance& instance : instances)
            Require(state, instance.CreateConfigured() && !instance.Save().empty());
        for (DtmInstance& instance : instances) Require(state, instance.PrepareToRelease());
    }
    frame.container->Take();
    Report(state);
}

void Idle(benchmark::State& state) {
    Frame& frame = Frame::Get();
    const double before = ResidentBytes();
    std::vector<DtmInstance> instances = frame.Instances(state.range(0));
    for (DtmInstance& instance : instances) Require(state, instance.CreateConfigured());
    frame.container->WaitFor("nothing more", 500);
    state.counters["memory each"] =
        benchmark::Counter((ResidentBytes() - before) / static_cast<double>(state.range(0)),
                           benchmark::Counter::kDefaults, benchmark::Counter::kIs1024);
    for (auto _ : state) {
        const double start = ProcessorSeconds();
        frame.container->WaitFor("nothing more", 1000);
        state.counters["processor"] = ProcessorSeconds() - start;
    }
    for (DtmInstance& instance : instances) Require(state, instance.PrepareToRelease());
}

}  // namespace

BENCHMARK(CreateAndRelease)
    ->Arg(1)
    ->Arg(10)
    ->Arg(100)
    ->Arg(500)
    ->Unit(benchmark::kMillisecond)
    ->UseRealTime();
BENCHMARK(LiveOffline)->Arg(1)->Arg(10)->Arg(100)->Arg(500)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(Idle)->Arg(1)->Arg(10)->Arg(100)->Arg(500)->Unit(benchmark::kMillisecond)->Iterations(1);
