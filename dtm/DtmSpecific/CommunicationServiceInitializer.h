#pragma once

#include "DeviceModel/Initializers.h"

// Tells which parameters an upload reads from the actuator and a download writes to it.
class CCommunicationServiceInitializer : public CCommunicationServiceInitializerBase {
public:
    using CCommunicationServiceInitializerBase::CCommunicationServiceInitializerBase;

    void Initialize() override;  // a failure is logged
};
