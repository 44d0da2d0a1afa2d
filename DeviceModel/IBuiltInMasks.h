#pragma once

#include "platform/system/Types.h"

// When a method's exchange with the device is tried again.
class IBuiltInMasks {
public:
    virtual ~IBuiltInMasks() = default;
    virtual LONG GetRetryLimit() = 0;
};
