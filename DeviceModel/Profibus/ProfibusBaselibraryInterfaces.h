#pragma once

#include "DeviceModel/BaseLibraryInterfaces.h"

class CProfibusPAUtilities;

class CProfibusBaselibraryInterfaces : public CBaseLibraryInterfaces {
public:
    CProfibusBaselibraryInterfaces(CDTMBase& dtm, CProfibusPAUtilities& deviceAccess)
        : CBaseLibraryInterfaces(dtm), deviceAccess_(deviceAccess) {}

    CProfibusPAUtilities* GetDeviceAccess() { return &deviceAccess_; }

private:
    CProfibusPAUtilities& deviceAccess_;
};
