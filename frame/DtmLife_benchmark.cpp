// What a DTM costs in a host that holds one of them, and in one that holds a thousand.

#include <benchmark/benchmark.h>
#include <malloc.h>

#include "frame/testing/ActuatorDtmHost.h"
#include "frame/testing/GenericDtmHost.h"
#include "interfaces/Quorvane.h"

namespace {

// Of the actuators' DTM with its whole device model. Memory is that of the DTMs while they all live.
void CreateLoadAndRelease(benchmark::State& state) {
    const auto count = static_cast<size_t>(state.range(0));
    double bytes = 0;
    for (auto _ : state) {
        state.PauseTiming();
        ActuatorDtmHost host;
        host.dtm.Save();
        std::vector<HostedDtm*> dtms;
        const size_t before = mallinfo2().uordblks;
        state.ResumeTiming();

        for (size_t i = 0; i < count; ++i) {
            dtms.push_back(&host.AddDtm(dtmCoreProgId));
            dtms.back()->dataSet = host.dtm.dataSet;
            if (!dtms.back()->Load()) return state.SkipWithError("not loaded");
        }
        bytes = static_cast<double>(mallinfo2().uordblks - before);
        for (HostedDtm* dtm : dtms) {
            if (!dtm->Release()) return state.SkipWithError("not released");
        }

        state.PauseTiming();
        host.dtm.End();
        state.ResumeTiming();
    }
    const auto total = static_cast<double>(count) * static_cast<double>(state.iterations());
    state.counters["time/DTM"] =
        benchmark::Counter(total, benchmark::Counter::kIsRate | benchmark::Counter::kInvert);
    state.counters["memory/DTM"] = benchmark::Counter(
        bytes / static_cast<double>(count), benchmark::Counter::kDefaults, benchmark::Counter::kIs1024);
}
BENCHMARK(CreateLoadAndRelease)->Arg(1)->Arg(1000)->Unit(benchmark::kMillisecond);

// The frame stands still while it waits for PrepareToRelease.
void Release(benchmark::State& state, void (*prepare)(GenericDtmHost&, HostedDtm&)) {
    GenericDtmHost host;
    host.AddRunningDtm();  // it keeps the schemas
    for (auto _ : state) {
        state.PauseTiming();
        HostedDtm& dtm = host.AddRunningDtm();
        dtm.Save();
        prepare(host, dtm);
        state.ResumeTiming();
        if (!dtm.Ask(&IDtm::PrepareToRelease)) return state.SkipWithError("not released");
        state.PauseTiming();
        host.RunUntil([&] { return dtm.preparedToRelease; });
        dtm.Drop();
        state.ResumeTiming();
    }
}
BENCHMARK_CAPTURE(Release, Clean, [](GenericDtmHost&, HostedDtm&) {})->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Release, UnsavedData, [](GenericDtmHost& host, HostedDtm&) {
    host.dtm->first.SetString(L"edited");
})->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Release, OpenControl, [](GenericDtmHost& host, HostedDtm& dtm) {
    host.OpenControl(dtm);
})->Unit(benchmark::kMillisecond);

}  // namespace
