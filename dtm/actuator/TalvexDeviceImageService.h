#pragma once

#include <string>

#include "DeviceModel/PrimitiveParameter.h"

class CUIManager;

// Chooses the picture of the actuator by its type, and tells the user interfaces when it may be another one.
class CTalvexDeviceImageService : public IParameterObserver {
public:
    // All stay the caller's. Before it there is the maker's logo only.
    void Initialize(CUIManager* uiManager, IVirtualMemory* online, IVirtualMemory* offline);

    void ParameterChanged(LONG id, LONG dataSet) override;
    void ParameterRefreshed(LONG id, LONG dataSet) override { ParameterChanged(id, dataSet); }

    // Paths of picture files.
    std::wstring GetOnlineImagePath() const { return GetImagePath(online_); }
    std::wstring GetOfflineImagePath() const { return GetImagePath(offline_); }

private:
    static std::wstring GetImagePath(IVirtualMemory* memory);

    CUIManager* uiManager_ = nullptr;
    IVirtualMemory* online_ = nullptr;
    IVirtualMemory* offline_ = nullptr;
};
