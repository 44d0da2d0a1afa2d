// What an upload costs the actuators' DTM through a channel that answers during the call. The upload waits
// 20 ms at its start, which are taken off.

#include <benchmark/benchmark.h>
#include <chrono>

#include "frame/testing/ActuatorDtmHost.h"

namespace {

void Upload(benchmark::State& state) {
    ActuatorDtmHost host;
    host.channel->actuator.SetType(8);
    host.channel->actuator.SetCard("VORT 1.23");
    host.Connect();
    host.WaitForWorker();
    int requests = 0;
    host.channel->onRequest = [&](DeviceRequest& request) {
        request.duringCall = true;
        ++requests;
    };
    for (auto _ : state) {
        host.ForgetCalls();
        const auto start = std::chrono::steady_clock::now();
        if (!host.dtm.Ask(&IDtmOnlineParameter::UploadRequest, L"upload", L"FDT") ||
            !host.WaitForCall(L"OnUploadFinished")) {
            return state.SkipWithError("not uploaded");
        }
        const std::chrono::duration<double> time = std::chrono::steady_clock::now() - start;
        state.SetIterationTime(time.count() - 0.020);
    }
    state.counters["requests"] = benchmark::Counter(requests, benchmark::Counter::kAvgIterations);
}
BENCHMARK(Upload)->UseManualTime()->Iterations(20)->Unit(benchmark::kMillisecond);

}  // namespace
