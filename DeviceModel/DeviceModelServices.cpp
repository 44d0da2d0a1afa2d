// The steps of a device model's start that make its services.

#include "DeviceModel/AuditService.h"
#include "DeviceModel/DeviceModelBase.h"
#include "DeviceModel/DirectoryHelper.h"
#include "DeviceModel/DocumentationService.h"
#include "DeviceModel/DownloadService.h"
#include "DeviceModel/IExportService.h"
#include "DeviceModel/IIdentificationService.h"
#include "DeviceModel/IOperations.h"
#include "DeviceModel/MenuBuilder.h"
#include "DeviceModel/MethodEnvironment.h"
#include "DeviceModel/ObserveService.h"
#include "DeviceModel/OnlineConsistencyService.h"
#include "DeviceModel/PersistenceService.h"
#include "DeviceModel/SynchroniseService.h"
#include "DeviceModel/UIService.h"
#include "DeviceModel/UploadService.h"
#include "dtm/runtime/CatchLadder.h"

void CDeviceModelBase::CreateFDTServices() {
    ConvertFailures([&] {
        CDTMBase& dtm = *baseLibraryInterfaces_->GetDTMBase();
        auditService_ = std::make_unique<CAuditService>(*commonServices_, dtm);
        auditService_->Start();
        Callback_CreateUpDownloadServices({.communicationService = communicationService_.get(),
                                           .parameters = &parameters_,
                                           .commonServices = commonServices_.get(),
                                           .notification = &dtm,
                                           .identificationService = identificationService_.get(),
                                           .dtmStatus = &dtm,
                                           .persistenceManager = dtm.GetPersistenceManager(),
                                           .auditService = auditService_.get(),
                                           .containerServices = &dtm});
        Callback_CreateObserveService({.parameters = &parameters_, .uiManager = dtm.GetUIManager()});
        documentationService_ = std::make_unique<CDocumentationService>(*commonServices_, parameters_, dtm,
                                                                        *communicationService_);
        persistenceService_ = std::make_unique<CPersistenceService>(*commonServices_, parameters_, dtm, dtm);
        LogInfo(L"FDT Services are up and running!");
    });
}

void CDeviceModelBase::Callback_CreateUpDownloadServices(const CUpDownLoadEnvironment& environment) {
    uploadService_ = std::make_unique<CUploadService>(environment);
    downloadService_ = std::make_unique<CDownloadService>(environment);
    synchroniseService_ = std::make_unique<CSynchroniseService>(environment);
}

void CDeviceModelBase::Callback_CreateObserveService(const CObserveEnvironment& environment) {
    observeService_ = std::make_unique<CObserveService>(environment);
}

void CDeviceModelBase::CreateUIService(LONG uiKind) {
    ConvertFailures([&] {
        if (uiKind == GeneratedMenus) {
            auto menuBuilder = std::make_unique<CMenuBuilder>(parameters_, *commonServices_, *auditService_,
                                                              operations_.get());
            menuBuilder_ = menuBuilder.get();
            uiService_ = std::move(menuBuilder);
        } else if (uiKind == LayoutFile) {
            uiService_ = std::make_unique<CUIService>(
                parameters_, *commonServices_, *auditService_, operations_.get(),
                *baseLibraryInterfaces_->GetDTMBase(), CDirectoryHelper::MakeAbsolutePath(layoutFileName_));
        }
        Callback_UIServiceCreated();
        LogInfo(L"UI Service is up and running!");
        documentationService_->SetUIService(uiService_.get());
        if (methodEnvironment_) methodEnvironment_->SetUIService(uiService_.get());
    });
}

void CDeviceModelBase::CreateOnlineConsistencyService() {
    ConvertFailures([&] {
        CDTMBase& dtm = *baseLibraryInterfaces_->GetDTMBase();
        onlineConsistencyService_ = std::make_unique<COnlineConsistencyService>(
            *communicationService_, *onlineMemory_, dtm, *dtm.GetUIManager());
    });
}
