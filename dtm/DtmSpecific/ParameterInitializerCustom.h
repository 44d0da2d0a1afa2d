#pragma once

#include "dtm/DtmSpecific/ParameterInitializer.h"

// All parameters of the actuator: after those of its records come the values that it exchanges with the
// master in each cycle, and three that describe channels.
class CParameterInitializerCustom : public CParameterInitializer {
public:
    using CParameterInitializer::CParameterInitializer;

    void Initialize() override;  // a failure is logged
};
