#include "frame/testing/TestDevice.h"

#include <thread>

#include "dtm/runtime/BaseException.h"
#include "dtm/runtime/ComApartment.h"
#include "dtm/runtime/GIT.h"

CommunicatingDtm::CommunicatingDtm(IFdtCommunication* channel)
    : channel_(GetGIT().RegisterInterface(channel)) {
    states_.SetState(DtmState::CommunicationSet, StateChange::Forced);
}

CommunicatingDtm::~CommunicatingDtm() {
    GetGIT().RevokeInterface(channel_);
}

void CommunicatingDtm::SetState(DtmState newState, StateChange change, const std::wstring& info) {
    if (newState == GetState()) return;
    states_.SetState(newState, change, info);
    if (newState == DtmState::Online && onOnline) onOnline();
    const std::lock_guard guard(lock_);
    info_ = info;
}

bool CommunicatingDtm::VerifyCondition(DtmOperation operation) {
    if (states_.IsConditionAllowed(operation)) return true;
    throw CBaseException(FormatSourceLocation(), ErrorCode::OperationRejected);
}

std::wstring CommunicatingDtm::GetInfo() {
    const std::lock_guard guard(lock_);
    return info_;
}

IFdtCommunicationPtr CommunicatingDtm::GetCommunication() {
    return GetGIT().GetInterface<IFdtCommunication>(channel_);
}

void RunOnDeviceThread(Host& host, const std::function<void()>& work) {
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

TestDevice::TestDevice(FrameVersion version) : host(version), channel(MakeActuatorChannel(host, version)) {
    provider.Initialize(&dtm);
    provider.GetPendingQueue().SetMessagePumping(true);
    access.SetCommunicationProvider(&provider);
    access.SetConnectionParameters(channel->actuator.busAddress, 0, {});
    access.SetTimeouts(5000, 5000, 5000);
    utilities.SetDPV1Access(&access);
}

void TestDevice::ExpectConnected(bool connected) {
    EXPECT_EQ(access.IsConnected(), connected);
    EXPECT_EQ(dtm.GetState(), connected ? DtmState::Online : DtmState::CommunicationSet);
    EXPECT_EQ(provider.GetConnectionState() == ConnectionState::Connected, connected);
    EXPECT_EQ(provider.GetCurrentCommunicationReference().length() > 0, connected);
}
