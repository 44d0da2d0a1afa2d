#pragma once

#include <functional>

#include "DeviceModel/IDeviceDescription.h"
#include "platform/system/Types.h"

// A device description for tests: the parameters of a few of the actuator's records, and one method.
class SmallDeviceDescription : public IDeviceDescription {
public:
    // Ids; each parameter with the index of its record.
    enum : LONG {
        Deadband = 7,          // 3
        DataloggerOff = 18,    // 14, bit 1
        EmergencyStop = 19,    // 14, bit 0
        Redundancy = 20,       // 15, two bytes
        ActuatorType = 24,     // 18, an enumeration
        Tag = 25,              // 20, twelve characters
        TorqueProfiling = 77,  // 42, the upper bits; cannot be written
        TorqueSet = 78,        // 42, the lower bits; cannot be written
        RelayFunction = 118,   // 78, the upper bits of the low byte
        RelayOpener = 122,     // 78, bit 0
    };
    static constexpr LONG calibrate = 20000;
    static constexpr wchar_t calibrateName[] = L"method_calibrate";
    static constexpr LONG page = 30;  // with the deadband and the method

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

    // What the method does after its start screen; by default it writes the deadband.
    std::function<void()> body;
    // More parameters with a record each, for benchmarks; their ids count from 1000.
    LONG furtherParameters = 0;
};
