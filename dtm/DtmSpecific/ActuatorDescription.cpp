#include "dtm/DtmSpecific/ActuatorDescription.h"

#include "dtm/DtmSpecific/CommunicationServiceInitializer.h"
#include "dtm/DtmSpecific/MenuInitializer.h"
#include "dtm/DtmSpecific/MethodInitializer.h"
#include "dtm/DtmSpecific/ParameterInitializerCustom.h"
#include "dtm/DtmSpecific/ProfibusChannelInitializer.h"
#include "dtm/DtmSpecific/ProfibusCommandInitializerCustom.h"
#include "dtm/DtmSpecific/ProfibusUserParameterInitializer.h"

using Initializer = std::unique_ptr<IInitializer>;

Initializer CActuatorDescription::CreateParameterInitializer(IVirtualMemory* memory,
                                                             ICommonServices* commonServices,
                                                             IOperations* operations) {
    return std::make_unique<CParameterInitializerCustom>(memory, commonServices, operations);
}

Initializer CActuatorDescription::CreateCommandInitializer(CCommandAssembler* assembler,
                                                           CCommandSelector* selector, CProfibusBlockStore*) {
    return std::make_unique<CProfibusCommandInitializerCustom>(assembler, selector);
}

Initializer CActuatorDescription::CreateCommunicationServiceInitializer(IUploadService* uploadService,
                                                                        IDownloadService* downloadService) {
    return std::make_unique<CCommunicationServiceInitializer>(uploadService, downloadService);
}

Initializer CActuatorDescription::CreateMethodInitializer(CMethodEnvironment* environment) {
    return std::make_unique<CMethodInitializer>(environment);
}

Initializer CActuatorDescription::CreateMenuInitializer(IMenuBuilder* menuBuilder) {
    return std::make_unique<CMenuInitializer>(menuBuilder);
}

Initializer CActuatorDescription::CreateChannelInitializer(CProfibusExportService* exportService,
                                                           INameLookup*) {
    return std::make_unique<CProfibusChannelInitializer>(exportService);
}

Initializer CActuatorDescription::CreateUserParameterInitializer(CProfibusExportService* exportService,
                                                                 ICommonServices* commonServices,
                                                                 IVirtualMemory* userParameters) {
    return std::make_unique<CProfibusUserParameterInitializer>(exportService, commonServices, userParameters);
}
