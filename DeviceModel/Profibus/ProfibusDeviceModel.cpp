#include "DeviceModel/Profibus/ProfibusDeviceModel.h"

#include "DeviceModel/IDeviceDescription.h"
#include "DeviceModel/MethodEnvironment.h"
#include "DeviceModel/Operations.h"
#include "DeviceModel/Profibus/ProfibusBaselibraryInterfaces.h"
#include "DeviceModel/Profibus/ProfibusCommunicationService.h"
#include "DeviceModel/Profibus/ProfibusExportService.h"
#include "DeviceModel/Profibus/ProfibusPAIdentificationService.h"
#include "dtm/runtime/CatchLadder.h"

void CProfibusDeviceModel::InitializeProfibus(CDTMBase& dtm, CProfibusPAUtilities& deviceAccess, LONG uiKind,
                                              const std::wstring& offlineUI, const std::wstring& onlineUI) {
    baseLibraryInterfaces_ = std::make_unique<CProfibusBaselibraryInterfaces>(dtm, deviceAccess);
    Initialize(&dtm, uiKind, offlineUI, onlineUI);
}

void CProfibusDeviceModel::Callback_CreateCommunicationLayer() {
    CDTMBase& dtm = *baseLibraryInterfaces_->GetDTMBase();
    auto communication =
        std::make_unique<CProfibusCommunicationService>(*GetParameters(), dtm, dtm, *GetCommonServices());
    communication->AddDeviceCommunication(*baseLibraryInterfaces_);
    profibusCommunication_ = communication.get();
    communicationService_ = std::move(communication);
    GetCommonServices()->GetLogger()->LogInfo(L"Communication is up and running!", {});
}

void CProfibusDeviceModel::Callback_CreateIdentificationService() {
    LogFailures({}, [&] {
        identificationService_ = std::make_unique<CProfibusPAIdentificationService>(*profibusCommunication_);
        GetCommonServices()->GetLogger()->LogInfo(L"Identification Service is up and running!", {});
    });
}

void CProfibusDeviceModel::Callback_CreateMethodLayer() {
    methodEnvironment_ = std::make_unique<CMethodEnvironment>(*baseLibraryInterfaces_, *GetParameters(),
                                                              profibusCommunication_, *GetCommonServices(),
                                                              GetIdentificationService(), deviceDescription_);
    operations_ = std::make_unique<COperations>(*methodEnvironment_);
    deviceDescription_.CreateMethodInitializer(methodEnvironment_.get())->Initialize();
    profibusCommunication_->SetOperations(operations_.get());
    GetCommonServices()->GetLogger()->LogInfo(L"Method Layer is up and ready!", {});
}

void CProfibusDeviceModel::Callback_CreateExportService(CDTMBase* dtmBase) {
    exportService_ =
        std::make_unique<CProfibusExportService>(*GetCommonServices(), *GetParameters(), GetAuditService(),
                                                 *dtmBase, *profibusCommunication_, deviceDescription_);
}

void CProfibusDeviceModel::Callback_RunInitializers(CDeviceType*) {
    ConvertFailures([&] {
        IParameters& parameters = *GetParameters();
        deviceDescription_
            .CreateParameterInitializer(parameters.GetVirtualMemory(DATASET_ONLINE), GetCommonServices(),
                                        GetOperations())
            ->Initialize();
        deviceDescription_
            .CreateParameterInitializer(parameters.GetVirtualMemory(DATASET_OFFLINE), nullptr,
                                        GetOperations())
            ->Initialize();
        deviceDescription_
            .CreateCommandInitializer(profibusCommunication_->GetCommandAssembler(),
                                      profibusCommunication_->GetCommandSelector(),
                                      profibusCommunication_->GetBlockStore())
            ->Initialize();
        deviceDescription_.CreateCommunicationServiceInitializer(GetUploadService(), GetDownloadService())
            ->Initialize();
        if (menuBuilder_) deviceDescription_.CreateMenuInitializer(menuBuilder_)->Initialize();
    });
}
