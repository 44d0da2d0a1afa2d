#include "dtm/actuator/TalvexDeviceImageService.h"

#include <algorithm>

#include "DeviceModel/IParameters.h"
#include "dtm/object/UIManager.h"
#include "dtm/runtime/Paths.h"
#include "interfaces/ActuatorParameters.h"

namespace {

using namespace ActuatorParameter;

// The types with a picture of their own, Image\Actuator_<type>.bmp.
constexpr ULONG pictures[] = {2, 5, 6, 8, 9, 10, 11, 12, 13, 14, 17, 18, 20, 21, 22, 23};

}  // namespace

void CTalvexDeviceImageService::Initialize(CUIManager* uiManager, IVirtualMemory* online,
                                           IVirtualMemory* offline) {
    uiManager_ = uiManager;
    online_ = online;
    offline_ = offline;
}

void CTalvexDeviceImageService::ParameterChanged(LONG, LONG dataSet) {
    if (!uiManager_ || (dataSet != DATASET_ONLINE && dataSet != DATASET_OFFLINE)) return;
    const bool online = dataSet == DATASET_ONLINE;
    for (const std::wstring& target : (online ? online_ : offline_)->GetNotificationTargets()) {
        uiManager_->NotifyControl(
            target, online ? UI_NOTIFY_DEVICE_IMAGE_ONLINE : UI_NOTIFY_DEVICE_IMAGE_OFFLINE, L"");
    }
}

std::wstring CTalvexDeviceImageService::GetImagePath(IVirtualMemory* memory) {
    const ULONG type =
        memory ? memory->GetPrimitiveParameter(actuatorType)->GetValueWrapper()->GetUInt32() : 0;
    const std::wstring name = std::ranges::count(pictures, type)
                                  ? L"Image\\Actuator_" + std::to_wstring(type) + L".bmp"
                                  : L"Image\\Talvex_Logo.bmp";
    return CombinePath(GetDtmDirectory(), name);
}
