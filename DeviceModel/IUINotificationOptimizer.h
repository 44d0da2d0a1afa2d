#pragma once

#include <string>

#include "platform/system/Types.h"

// Knows which parameters each user interface shows at the moment.
class IUINotificationOptimizer {
public:
    virtual ~IUINotificationOptimizer() = default;
    virtual void Register(LONG parameterId, const std::wstring& userInterface) = 0;
    virtual bool IsRegistered(LONG parameterId, const std::wstring& userInterface) = 0;
};
