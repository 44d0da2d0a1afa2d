#pragma once

#include <functional>
#include <gtest/gtest.h>
#include <mutex>
#include <string>

#include "dtm/Profibus/ProfibusPAUtilities.h"
#include "dtm/object/DTMStateMachine.h"
#include "dtm/object/TestStatus.h"
#include "frame/ActuatorChannel.h"

// What the communication needs of a DTM object: the states, and the parent channel for each thread.
class CommunicatingDtm : public TestStatus, public IFdtInterfaceAccess {
public:
    explicit CommunicatingDtm(IFdtCommunication* channel);
    ~CommunicatingDtm() override;

    void SetState(DtmState newState, StateChange change, const std::wstring& info) override;
    DtmState GetState() override { return states_.GetState(); }
    bool VerifyCondition(DtmOperation operation) override;
    std::function<void()> onOnline;  // in the middle of an answer, on its thread
    std::wstring GetInfo();          // of the last change of state

    IFdtCommunicationPtr GetCommunication() override;
    IFdtContainerPtr GetContainer() override { return nullptr; }
    IDtmEventsPtr GetDtmEvents() override { return nullptr; }
    IDtmEvents2Ptr GetDtmEvents2() override { return nullptr; }
    IDtmScanEventsPtr GetScanEvents() override { return nullptr; }
    IDtmAuditTrailEventsPtr GetAuditTrailEvents() override { return nullptr; }

private:
    const DWORD channel_;  // its cookie in the global interface table
    CDTMStateMachine states_;
    std::mutex lock_;  // for info_; nothing is called inside it
    std::wstring info_;
};

// Does the work on a thread like the one on which a DTM works with its device, while the host's message loop
// runs.
void RunOnDeviceThread(Host& host, const std::function<void()>& work);

// The road from a DTM's DP-V1 services to a simulated actuator.
struct TestDevice {
    explicit TestDevice(FrameVersion version = FrameVersion::v1_2);

    void OnDeviceThread(const std::function<void()>& work) { RunOnDeviceThread(host, work); }
    void ExpectConnected(bool connected);  // by everything that tells of it

    Host host;
    ActuatorChannelPtr channel;
    CommunicatingDtm dtm{channel.GetInterfacePtr()};
    CCommunicationProvider provider;
    CDPV1AccessSynchron access;
    CProfibusPAUtilities utilities;
};

class DeviceTest : public testing::Test, protected TestDevice {};
