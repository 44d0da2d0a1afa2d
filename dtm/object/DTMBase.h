#pragma once

#include "dtm/object/IChannelAdministration.h"
#include "dtm/object/IContainerServices.h"
#include "dtm/object/IDTMBaseCallback.h"
#include "dtm/object/IDTMStatus.h"
#include "dtm/object/IFdtInterfaceAccess.h"
#include "dtm/runtime/IDTMNotification.h"

class CDeviceType;
class CDTMStateMachine;
class CFunctionManager;
class CPersistenceManager;
class CUIManager;
class CUserInfo;

// The generic DTM object. A concrete DTM derives from it and answers the callbacks it cares for; the DTM's
// COM class forwards each interface method to the method of the same name with an underscore in front.
class CDTMBase : public IDTMNotification,
                 public IContainerServices,
                 public IDTMStatus,
                 public IDTMBaseCallback,
                 public IFdtInterfaceAccess,
                 public IChannelAdministration {
public:
    CPersistenceManager* GetPersistenceManager();
    CFunctionManager* GetFunctionManager();
    CUIManager* GetUIManager();
    CDTMStateMachine* GetStateMachine();
    CDeviceType* GetDeviceType();
    CUserInfo* GetUserInfo();

    IFdtContainerPtr GetContainer() override;

    // Locks, publishes and unlocks the data set; failures are logged.
    void LockPublishUnlockSequence();
};
