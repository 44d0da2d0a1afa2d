#pragma once

#include <memory>

#include "DeviceModel/Initializers.h"

class CProfibusBlockStore;
class CProfibusExportService;
class IMenuBuilder;
class INameLookup;

// What makes the general device model a model of one device: an initializer for each part that the device
// description fills. Whoever asks for one runs it once and destroys it.
class IDeviceDescription {
public:
    virtual ~IDeviceDescription() = default;

    // Common services only for the first memory: they learn the parameters' names.
    virtual std::unique_ptr<IInitializer> CreateParameterInitializer(IVirtualMemory* memory,
                                                                     ICommonServices* commonServices,
                                                                     IOperations* operations) = 0;
    virtual std::unique_ptr<IInitializer> CreateCommandInitializer(CCommandAssembler* assembler,
                                                                   CCommandSelector* selector,
                                                                   CProfibusBlockStore* blocks) = 0;
    virtual std::unique_ptr<IInitializer> CreateCommunicationServiceInitializer(
        IUploadService* uploadService, IDownloadService* downloadService) = 0;
    virtual std::unique_ptr<IInitializer> CreateMethodInitializer(CMethodEnvironment* environment) = 0;
    virtual std::unique_ptr<IInitializer> CreateMenuInitializer(IMenuBuilder* menuBuilder) = 0;

    // The process values of each module, and the fields of the user parameters.
    virtual std::unique_ptr<IInitializer> CreateChannelInitializer(CProfibusExportService* exportService,
                                                                   INameLookup* names) = 0;
    virtual std::unique_ptr<IInitializer> CreateUserParameterInitializer(
        CProfibusExportService* exportService, ICommonServices* commonServices,
        IVirtualMemory* userParameters) = 0;
};
