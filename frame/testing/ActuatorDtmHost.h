#pragma once

#include "frame/ActuatorChannel.h"
#include "frame/testing/TestControl.h"

// A host with one DTM of the actuators, which it creates by its ProgID and calls through its interfaces only,
// and the channel to the simulated actuator: one of the newer generation, which has all functions.
class ActuatorDtmHost : public Host {
public:
    using Control = _com_ptr_t<CComObject<CTestControl>>;

    ActuatorDtmHost();  // the DTM is configured

    bool Connect() { return dtm.SetCommunication(channel.GetInterfacePtr()); }
    bool Load();  // the DTM anew, from what it has stored
    // Until the DTM's worker has done what it was asked for, and everybody has heard of it; false when that
    // takes too long, or there is no worker.
    bool WaitForWorker(DWORD milliseconds = 5000);

    // A stand-in for the function's user interface, which registers with the DTM under that id.
    Control Open(LONG functionId, const std::wstring& controlId, bool locksDataSet = false);

    ActuatorChannelPtr channel = MakeActuatorChannel(*this);
    HostedDtm& dtm;

private:
    Control watcher_;
};
