// What the installed DTM of the actuators costs beside others of its kind, how long its release takes, and
// what an upload costs it through a channel that answers during the call.

#include <benchmark/benchmark.h>
#include <chrono>
#include <malloc.h>

#include "frame/ActuatorChannel.h"
#include "frame/app/ActuatorSession.h"
#include "frame/app/Installation.h"
#include "interfaces/PlendorSatellite.h"
#include "interfaces/Quorvane.h"

namespace {

HostedDtm& StartDtm(Host& host) {
    HostedDtm& dtm = host.AddDtm(dtmCoreProgId);
    dtm.Enter();
    dtm.Start(dtm.FindDeviceType(ActuatorSession::deviceType));
    return dtm;
}

// With its whole device model, from a stored data set. Memory is that of the last one.
void Create(benchmark::State& state) {
    InstallModules();
    Host host;
    HostedDtm& first = StartDtm(host);
    first.Save();
    for (int i = 1; i < state.range(0); ++i) {
        HostedDtm& other = host.AddDtm(dtmCoreProgId);
        other.dataSet = first.dataSet;
        other.Load();
    }
    double bytes = 0;
    for (auto _ : state) {
        const size_t before = mallinfo2().uordblks;
        HostedDtm& dtm = host.AddDtm(dtmCoreProgId);
        dtm.dataSet = first.dataSet;
        if (!dtm.Load()) return state.SkipWithError("not loaded");
        bytes = static_cast<double>(mallinfo2().uordblks - before);
    }
    state.counters["memory"] =
        benchmark::Counter(bytes, benchmark::Counter::kDefaults, benchmark::Counter::kIs1024);
}
BENCHMARK(Create)->Arg(1)->Arg(1000)->Iterations(20)->Unit(benchmark::kMillisecond);

// The frame stands still while it waits for PrepareToRelease. The DTM has a worker, and nothing to save.
void Release(benchmark::State& state) {
    InstallModules();
    Host host;
    StartDtm(host);  // it keeps the schemas
    for (auto _ : state) {
        state.PauseTiming();
        HostedDtm& dtm = StartDtm(host);
        constexpr LONG offline = 1;
        constexpr LONG discard = 3;
        dtm.Ask(&IParameterAccess::ManageEditSession, offline, discard, L"");
        dtm.Save();
        state.ResumeTiming();
        if (!dtm.Ask(&IDtm::PrepareToRelease)) return state.SkipWithError("not released");
        state.PauseTiming();
        host.RunUntil([&] { return dtm.preparedToRelease; });
        dtm.Drop();
        state.ResumeTiming();
    }
}
BENCHMARK(Release)->Iterations(100)->Unit(benchmark::kMillisecond);

// An upload waits 20 ms at its start, which are taken off.
void Upload(benchmark::State& state) {
    InstallModules();
    Host host;
    HostedDtm& dtm = StartDtm(host);
    const ActuatorChannelPtr channel = MakeActuatorChannel(host);
    channel->actuator.busAddress = 1;
    channel->onRequest = [](DeviceRequest& request) { request.duringCall = true; };
    dtm.SetCommunication(channel);
    for (auto _ : state) {
        host.ForgetCalls();
        const auto start = std::chrono::steady_clock::now();
        if (!dtm.Ask(&IDtmOnlineParameter::UploadRequest, L"upload", L"FDT") ||
            !host.WaitForCall(L"OnUploadFinished")) {
            return state.SkipWithError("no upload");
        }
        const std::chrono::duration<double> time = std::chrono::steady_clock::now() - start;
        state.SetIterationTime(time.count() - 0.020);
    }
}
BENCHMARK(Upload)->UseManualTime()->Iterations(20)->Unit(benchmark::kMillisecond);

}  // namespace
