#pragma once

#include "DeviceModel/Initializers.h"

// The actuator's methods: three that work out what depends on a value that was read, and the calibration of
// the analogue input, which the user starts. A failure is logged.
class CMethodInitializer : public CMethodInitializerBase {
public:
    using CMethodInitializerBase::CMethodInitializerBase;
    void Initialize() override;
};
