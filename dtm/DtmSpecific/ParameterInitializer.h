#pragma once

#include "DeviceModel/Initializers.h"

// Makes the parameters that the actuator keeps in its records.
class CParameterInitializer : public CParameterInitializerBase {
public:
    using CParameterInitializerBase::CParameterInitializerBase;

    // A failure while they are made is logged; afterwards the first missing one throws.
    void Initialize() override;
};
