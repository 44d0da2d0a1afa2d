#pragma once

#include <vector>

#include "DeviceModel/IObserveService.h"
#include "DeviceModel/ServiceEnvironments.h"

class CObserveService : public IObserveService {
public:
    explicit CObserveService(const CObserveEnvironment& environment) : environment_(environment) {}

    void AddObservedParameter(LONG parameterId) override;
    void RemoveObservedParameter(LONG parameterId) override;
    std::wstring GetObserveUIParams() override;

private:
    void NotifyListChanged();

    const CObserveEnvironment environment_;
    std::vector<LONG> ids_;
};
