#pragma once

class CPersistenceManager;
class CUIManager;
class IAuditService;
class ICommonServices;
class ICommunication;
class IContainerServices;
class IDTMNotification;
class IDTMStatus;
class IIdentificationService;
class IParameters;

// What the services that exchange data with the device work with.
struct CUpDownLoadEnvironment {
    ICommunication* communicationService;
    IParameters* parameters;
    ICommonServices* commonServices;
    IDTMNotification* notification;
    IIdentificationService* identificationService;
    IDTMStatus* dtmStatus;
    CPersistenceManager* persistenceManager;
    IAuditService* auditService;
    IContainerServices* containerServices;
};

struct CObserveEnvironment {
    IParameters* parameters;
    CUIManager* uiManager;
};
