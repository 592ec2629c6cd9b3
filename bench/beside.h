#pragma once

// Figures that mean something on any machine: the work and its reference run by turns, so both meet the same
// load, and the line shows how many times the reference the work takes, and how many it may take.

#include <benchmark/benchmark.h>

#include <chrono>

template <class Work, class Reference>
void RunBeside(benchmark::State& state, double limit, Work work, Reference reference) {
    using Clock = std::chrono::steady_clock;
    const auto time = [](auto& action) {
        const auto start = Clock::now();
        action();
        return std::chrono::duration<double>(Clock::now() - start).count();
    };
    double worked = 0, referred = 0;
    for (auto _ : state) {
        const double took = time(work);
        state.SetIterationTime(took);
        worked += took;
        referred += time(reference);
    }
    state.counters["reference"] = benchmark::Counter(referred / static_cast<double>(state.iterations()));
    state.counters["times_reference"] = worked / referred;
    state.counters["limit"] = limit;
}
