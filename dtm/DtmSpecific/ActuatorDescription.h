#pragma once

#include "DeviceModel/IDeviceDescription.h"

// Makes the device model a model of this actuator.
class CActuatorDescription : public IDeviceDescription {
public:
    std::unique_ptr<IInitializer> CreateParameterInitializer(IVirtualMemory* memory,
                                                             ICommonServices* commonServices,
                                                             IOperations* operations) override;
    std::unique_ptr<IInitializer> CreateCommandInitializer(CCommandAssembler* assembler,
                                                           CCommandSelector* selector,
                                                           CProfibusBlockStore* blocks) override;
    std::unique_ptr<IInitializer> CreateCommunicationServiceInitializer(
        IUploadService* uploadService, IDownloadService* downloadService) override;
    std::unique_ptr<IInitializer> CreateMethodInitializer(CMethodEnvironment* environment) override;
    std::unique_ptr<IInitializer> CreateMenuInitializer(IMenuBuilder* menuBuilder) override;
    std::unique_ptr<IInitializer> CreateChannelInitializer(CProfibusExportService* exportService,
                                                           INameLookup* names) override;
    std::unique_ptr<IInitializer> CreateUserParameterInitializer(CProfibusExportService* exportService,
                                                                 ICommonServices* commonServices,
                                                                 IVirtualMemory* userParameters) override;
};
