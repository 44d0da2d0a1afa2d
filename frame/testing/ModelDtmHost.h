#pragma once

#include <gtest/gtest.h>

#include "frame/ActuatorChannel.h"
#include "frame/testing/ModelDtm.h"
#include "frame/testing/TestControl.h"

// A host with one CModelDtm, and the channel to its simulated actuator.
class ModelDtmHost : public Host {
public:
    ModelDtmHost();

    void Start() { EXPECT_TRUE(hosted->Start(hosted->FindDeviceType(CModelDtm::deviceTypeName))); }
    bool Connect() { return hosted->SetCommunication(channel.GetInterfacePtr()); }
    // Returns when the DTM's worker has done what it was asked for.
    void WaitForWorker();

    CModelDtm* dtm = nullptr;  // the one created last
    HostedDtm* hosted = nullptr;
    _com_ptr_t<CComObject<CTestControl>> control;
    ActuatorChannelPtr channel = MakeActuatorChannel(*this);
};
