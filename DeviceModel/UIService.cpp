#include "DeviceModel/UIService.h"

#include "DeviceModel/ICommonServices.h"
#include "DeviceModel/IParameters.h"
#include "dtm/runtime/CatchLadder.h"
#include "dtm/runtime/IDTMNotification.h"

CUIService::CUIService(IParameters& parameters, ICommonServices& commonServices, IAuditService& auditService,
                       IOperations* operations, IDTMNotification& notification,
                       const std::wstring& layoutFile)
    : CUIServiceBase(parameters, commonServices, auditService, operations) {
    try {
        layouts_.LoadLayoutFile(layoutFile);
    } catch (...) {
        commonServices_.GetLogger()->Log(0, GetCaughtException().GetErrorText(), layoutFile);
        notification.SignalError(L"Error Loading UI Description! DTM's User Interfaces won't work!");
    }
}

std::wstring CUIService::GetLayoutDescription(const CUserInfo&, const std::wstring& progId, LONG dataSet) {
    parameters_.GetVirtualMemory(dataSet);  // throws for an unknown one
    return layouts_.GetLayoutDescription(progId);
}
