#pragma once

#include <vector>

#include "DeviceModel/DeviceTransfer.h"

// Transfers a chosen list of parameters between the device and the offline memory.
class CSynchroniseService : private CDeviceTransfer {
public:
    explicit CSynchroniseService(const CUpDownLoadEnvironment& environment) : CDeviceTransfer(environment) {}

    void SetParameterList(const std::vector<LONG>& ids) { ids_ = ids; }  // in the order of the transfer

    // On the command worker. True for an empty list; `canceled` is always false afterwards.
    bool SynchronizeDatasetToDevice(bool& canceled) { return Synchronize(ToDevice, canceled); }
    // After a failure the memory has its values from before.
    bool SynchronizeDeviceToDataset(bool& canceled) { return Synchronize(FromDevice, canceled); }

private:
    bool Synchronize(Direction direction, bool& canceled);
    void Transfer(Direction direction);

    std::vector<LONG> ids_;
};
