#pragma once

#include <string>

#include "platform/system/Types.h"

// The list of parameters that the user watches.
class IObserveService {
public:
    virtual ~IObserveService() = default;

    virtual void AddObservedParameter(LONG parameterId) = 0;
    virtual void RemoveObservedParameter(LONG parameterId) = 0;
    virtual std::wstring GetObserveUIParams() = 0;  // an ObserveUIParams document
};
