#pragma once

#include <map>
#include <set>

#include "DeviceModel/IUINotificationOptimizer.h"

class CUINotificationDefaultOptimizer : public IUINotificationOptimizer {
public:
    void Register(LONG parameterId, const std::wstring& userInterface) override {
        registered_[userInterface].insert(parameterId);
    }
    bool IsRegistered(LONG parameterId, const std::wstring& userInterface) override {
        const auto found = registered_.find(userInterface);
        return found != registered_.end() && found->second.contains(parameterId);
    }

private:
    std::map<std::wstring, std::set<LONG>> registered_;  // by ProgID
};
