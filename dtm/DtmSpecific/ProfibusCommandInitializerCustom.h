#pragma once

#include "dtm/DtmSpecific/ProfibusCommandInitializer.h"

// All commands of the actuator: after those of its own parameters come the ones that read and write the
// values of the cyclic data. They use the same records, each as one word.
class CProfibusCommandInitializerCustom : public CProfibusCommandInitializer {
public:
    using CProfibusCommandInitializer::CProfibusCommandInitializer;

    void Initialize() override;  // a failure is logged
};
