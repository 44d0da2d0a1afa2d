// What a record costs on its way between a DTM and a device that answers at once, beside the same calls
// between the same threads without any document. "median" is that of all single times.

#include <algorithm>
#include <benchmark/benchmark.h>
#include <chrono>

#include "frame/testing/TestDevice.h"
#include "platform/system/Wait.h"

namespace {

void Measure(benchmark::State& state, const std::function<void()>& work) {
    using Clock = std::chrono::steady_clock;
    std::vector<double> seconds;
    for (auto _ : state) {
        const Clock::time_point start = Clock::now();
        work();
        seconds.push_back(std::chrono::duration<double>(Clock::now() - start).count());
    }
    const auto middle = seconds.begin() + static_cast<std::ptrdiff_t>(seconds.size() / 2);
    std::nth_element(seconds.begin(), middle, seconds.end());
    state.counters["median"] = *middle;
}

// Hands every transaction straight to the sink.
class BareChannel : public ActuatorChannel {
public:
    using ActuatorChannel::ActuatorChannel;

    HRESULT ConnectRequest(IFdtCommunicationEvents* events, BSTR, BSTR, BSTR, VARIANT_BOOL*) override {
        events_ = events;
        return S_OK;
    }
    HRESULT TransactionRequest(BSTR invokeId, BSTR request, VARIANT_BOOL*) override {
        return events_->OnTransactionResponse(invokeId, request);
    }

protected:
    ~BareChannel() = default;

private:
    IFdtCommunicationEventsPtr events_;
};

// Wakes the thread that waits for an answer.
class BareSink : public _IFdtCommunicationEvents2 {
public:
    void OnAbort(const _bstr_t&) override {}
    void OnConnectResponse(const _bstr_t&, const _bstr_t&) override {}
    void OnDisconnectResponse(const _bstr_t&, const _bstr_t&) override {}
    void OnTransactionResponse(const _bstr_t&, const _bstr_t&) override { answered.Set(); }
    void OnConnectResponse2(const _bstr_t&, const _bstr_t&, const _bstr_t&) override {}

    const EventHandle answered{EventHandle::AutoReset};
};

void HandOver(benchmark::State& state) {
    Host host;
    _com_ptr_t<CComObject<BareChannel>> channel;
    CComObject<BareChannel>::CreateInstance(channel, host, FrameVersion::v1_2);
    CommunicatingDtm dtm(channel.GetInterfacePtr());
    BareSink sink;
    CCommunicationThread thread(sink);
    thread.Start();
    RunOnDeviceThread(host, [&] {
        const IFdtCommunicationPtr parent = dtm.GetCommunication();
        parent->ConnectRequest(thread.GetEventsSink(), nullptr, nullptr, nullptr, nullptr);
        Measure(state, [&] {
            parent->TransactionRequest(nullptr, nullptr, nullptr);
            WaitForSingleObject(sink.answered.Get(), INFINITE);
        });
    });
}
BENCHMARK(HandOver)->UseRealTime();

// The argument is the length of the record.
void Transfer(benchmark::State& state,
              const std::function<void(CDPV1AccessSynchron&, const std::wstring&)>& work) {
    TestDevice device;
    device.channel->actuator.SetRecord(2, 7, Actuator::Bytes(static_cast<std::size_t>(state.range(0))));
    device.channel->onRequest = [](DeviceRequest& request) { request.duringCall = true; };
    device.OnDeviceThread([&] {
        device.provider.CacheParentInterface();
        device.access.Reconnect();
        const std::wstring data = device.access.Read(2, 7);
        Measure(state, [&] { work(device.access, data); });
        device.provider.ReleaseParentInterface();
    });
}

void ReadRecord(benchmark::State& state) {
    Transfer(state, [](CDPV1AccessSynchron& access, const std::wstring&) { access.Read(2, 7); });
}
BENCHMARK(ReadRecord)->Arg(2)->Arg(240)->UseRealTime();

void WriteRecord(benchmark::State& state) {
    Transfer(state, [](CDPV1AccessSynchron& access, const std::wstring& data) { access.Write(2, 7, data); });
}
BENCHMARK(WriteRecord)->Arg(2)->Arg(240)->UseRealTime();

}  // namespace
