#pragma once

#include <gtest/gtest.h>
#include <mutex>
#include <thread>

#include "dtm/Profibus/ProfibusPAUtilities.h"
#include "dtm/object/DTMStateMachine.h"
#include "dtm/object/TestStatus.h"
#include "dtm/runtime/CatchLadder.h"
#include "dtm/runtime/ComApartment.h"
#include "dtm/runtime/GIT.h"
#include "frame/ActuatorChannel.h"

// What the communication needs of a DTM object: the states, and the parent channel for each thread.
class CommunicatingDtm : public TestStatus, public IFdtInterfaceAccess {
public:
    explicit CommunicatingDtm(IFdtCommunication* channel) : channel_(GetGIT().RegisterInterface(channel)) {
        states_.SetState(DtmState::CommunicationSet, true, {});
    }
    ~CommunicatingDtm() override { GetGIT().RevokeInterface(channel_); }

    void SetState(DtmState newState, bool forced, const std::wstring& info) override {
        if (newState == GetState()) return;
        states_.SetState(newState, forced, info);
        if (newState == DtmState::Online && onOnline) onOnline();
        const std::lock_guard guard(lock_);
        info_ = info;
    }
    DtmState GetState() override { return states_.GetState(); }
    bool VerifyCondition(DtmOperation operation) override {
        if (states_.IsConditionAllowed(operation)) return true;
        throw CBaseException(FormatSourceLocation(), ErrorCode::OperationRejected);
    }
    std::function<void()> onOnline;  // in the middle of an answer, on its thread
    std::wstring GetInfo() {         // of the last change of state
        const std::lock_guard guard(lock_);
        return info_;
    }

    IFdtCommunicationPtr GetCommunication() override {
        return GetGIT().GetInterface<IFdtCommunication>(channel_);
    }
    IFdtContainerPtr GetContainer() override { return nullptr; }
    IDtmEventsPtr GetDtmEvents() override { return nullptr; }
    IDtmEvents2Ptr GetDtmEvents2() override { return nullptr; }
    IDtmScanEventsPtr GetScanEvents() override { return nullptr; }
    IDtmAuditTrailEventsPtr GetAuditTrailEvents() override { return nullptr; }

private:
    const DWORD channel_;
    CDTMStateMachine states_;
    std::mutex lock_;  // for info_
    std::wstring info_;
};

// Does the work on a thread like the one on which a DTM works with its device, while the host's message loop
// runs.
inline void RunOnDeviceThread(Host& host, const std::function<void()>& work) {
    bool done = false;
    std::thread thread([&] {
        {
            const ComApartment apartment;
            work();
        }
        host.Post([&] { done = true; });
    });
    while (!host.RunUntil([&] { return done; })) {
    }
    thread.join();
}

// What the work throws: "568 0", the code and the description, or the text of an error that has its own.
// Empty when it succeeds.
template <class Work>
std::wstring FailureOf(const Work& work) {
    try {
        work();
        return {};
    } catch (const CBaseException& error) {
        if (error.GetErrorCode() == ErrorCode::NotSpecified) return error.GetErrorText();
        const std::wstring code = std::to_wstring(static_cast<int>(error.GetErrorCode()));
        return error.GetDescription().empty() ? code : code + L" " + error.GetDescription();
    }
}

// The road from a DTM's DP-V1 services to a simulated actuator.
struct TestDevice {
    explicit TestDevice(FrameVersion version = FrameVersion::v1_2)
        : host(version), channel(MakeActuatorChannel(host, version)) {
        provider.Initialize(&dtm);
        provider.GetPendingQueue().SetMessagePumping(true);
        access.SetCommunicationProvider(&provider);
        access.SetConnectionParameters(channel->actuator.busAddress, 0, {});
        access.SetTimeouts(5000, 5000, 5000);
        utilities.SetDPV1Access(&access);
    }

    void OnDeviceThread(const std::function<void()>& work) { RunOnDeviceThread(host, work); }

    // The states that must always fit each other.
    void ExpectConnected(bool connected) {
        EXPECT_EQ(access.IsConnected(), connected);
        EXPECT_EQ(dtm.GetState(), connected ? DtmState::Online : DtmState::CommunicationSet);
        EXPECT_EQ(provider.GetConnectionState() == ConnectionState::Connected, connected);
        EXPECT_EQ(provider.GetCurrentCommunicationReference().length() > 0, connected);
    }

    Host host;
    ActuatorChannelPtr channel;
    CommunicatingDtm dtm{channel.GetInterfacePtr()};
    CCommunicationProvider provider;
    CDPV1AccessSynchron access;
    CProfibusPAUtilities utilities;
};

class DeviceTest : public testing::Test, protected TestDevice {};
