#pragma once

#include "DeviceModel/Initializers.h"

class CProfibusExportService;

// Tells which values each module of the cyclic data exchanges, in the order of its data.
class CProfibusChannelInitializer : public IInitializer {
public:
    explicit CProfibusChannelInitializer(CProfibusExportService* exportService)
        : exportService_(exportService) {}

    void Initialize() override;

private:
    CProfibusExportService* exportService_;
};
