// What DTM objects with the real dictionary cost a frame that has many of them: time and memory to create
// one, a whole life without a device, and what they use while nothing happens.

#include <benchmark/benchmark.h>
#include <malloc.h>

#include <ctime>
#include <fstream>

#include "bench/bench_frame.h"

namespace {

// Counts all threads of the process, so work that a DTM does on threads of its own is included.
double ProcessorSeconds() {
    timespec time;
    clock_gettime(CLOCK_PROCESS_CPUTIME_ID, &time);
    return time.tv_sec + time.tv_nsec * 1e-9;
}

// Free heap pages go back to the system first, so that memory released earlier does not count. The
// second number in statm is resident pages: 1000 pages of 4096 bytes give 4,096,000.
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
    // The rate is objects times iterations by time, and kInvert turns it round. With 100 objects,
    // 10 iterations and 2 s that is 500 per second, shown as 0.002 s for each.
    state.counters["each"] =
        benchmark::Counter(static_cast<double>(state.range(0)),
                           benchmark::Counter::kIsIterationInvariantRate | benchmark::Counter::kInvert);
}

void CreateAndRelease(benchmark::State& state) {
    BenchFrame& frame = BenchFrame::Get();
    for (auto _ : state) {
        // Lives inside the loop body, so the destruction of the objects is timed along with their
        // creation.
        std::vector<DtmInstance> instances = frame.Instances(state.range(0));
        for (DtmInstance& instance : instances) Require(state, instance.Create());
    }
    Report(state);
}

void LiveOffline(benchmark::State& state) {
    BenchFrame& frame = BenchFrame::Get();
    for (auto _ : state) {
        std::vector<DtmInstance> instances = frame.Instances(state.range(0));
        for (DtmInstance& instance : instances)
            Require(state, instance.CreateConfigured() && !instance.Save().empty());
        // A second loop, so that all objects are alive together before the first is asked to go.
        for (DtmInstance& instance : instances) Require(state, instance.PrepareToRelease());
    }
    frame.container->Take();
    Report(state);
}

void Idle(benchmark::State& state) {
    BenchFrame& frame = BenchFrame::Get();
    // Taken before the instances exist, so the difference holds all they need, their configuration
    // included.
    const double before = ResidentBytes();
    std::vector<DtmInstance> instances = frame.Instances(state.range(0));
    for (DtmInstance& instance : instances) Require(state, instance.CreateConfigured());
    // Lets work left over from the configuration finish before memory and processor time are read.
    frame.container->WaitFor("nothing more", 500);
    state.counters["memory each"] =
        benchmark::Counter((ResidentBytes() - before) / static_cast<double>(state.range(0)),
                           benchmark::Counter::kDefaults, benchmark::Counter::kIs1024);
    for (auto _ : state) {
        // Nothing is asked of the objects during the wait, so the counter is the processor time
        // that all of them together use in about a second.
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
