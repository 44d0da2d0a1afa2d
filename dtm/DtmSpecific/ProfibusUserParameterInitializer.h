#pragma once

#include "DeviceModel/Initializers.h"

class CProfibusExportService;

// Makes the user parameters: the bytes that the master sends to the actuator when it starts it. Two flags,
// which are not among the bytes, decide about the first four of them and the last eight.
class CProfibusUserParameterInitializer : public IInitializer {
public:
    CProfibusUserParameterInitializer(CProfibusExportService* exportService, ICommonServices* commonServices,
                                      IVirtualMemory* userParameters)
        : exportService_(exportService), commonServices_(commonServices), memory_(userParameters) {}

    void Initialize() override;

private:
    CProfibusExportService* exportService_;
    ICommonServices* commonServices_;
    IVirtualMemory* memory_;
};
