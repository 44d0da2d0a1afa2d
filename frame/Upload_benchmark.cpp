// What an upload costs a DTM through a channel that answers during the call; each parameter has a record of
// its own. The upload waits 20 ms at its start, which are taken off.

#include <benchmark/benchmark.h>
#include <chrono>

#include "frame/testing/ModelDtmHost.h"

namespace {

void Upload(benchmark::State& state) {
    ModelDtmHost host;
    constexpr LONG parametersOfItsOwn = 10;
    host.dtm->description.furtherParameters = static_cast<LONG>(state.range(0)) - parametersOfItsOwn;
    host.Start();
    host.Connect();
    host.channel->onRequest = [](DeviceRequest& request) { request.duringCall = true; };
    for (auto _ : state) {
        const auto start = std::chrono::steady_clock::now();
        host.dtm->RequestUpload(L"upload");
        host.WaitForWorker();
        const std::chrono::duration<double> time = std::chrono::steady_clock::now() - start;
        state.SetIterationTime(time.count() - 0.020);
    }
}
BENCHMARK(Upload)->Arg(78)->Arg(780)->UseManualTime()->Iterations(20)->Unit(benchmark::kMillisecond);

}  // namespace
