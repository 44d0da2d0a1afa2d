#pragma once

#include "dtm/object/DTMBase.h"

// The parts of the DTM object that its device model works with. A bus adds its access to the device by
// deriving from it.
class CBaseLibraryInterfaces {
public:
    explicit CBaseLibraryInterfaces(CDTMBase& dtm) : dtm_(dtm) {}
    virtual ~CBaseLibraryInterfaces() = default;

    CDTMBase* GetDTMBase() { return &dtm_; }
    CUIManager* GetUIManager() { return dtm_.GetUIManager(); }
    CDeviceType* GetDeviceType() { return dtm_.GetDeviceType(); }
    IContainerServices* GetContainerServices() { return &dtm_; }
    CFunctionManager* GetFunctionManager() { return dtm_.GetFunctionManager(); }
    IDTMStatus* GetDTMStatus() { return &dtm_; }
    CPersistenceManager* GetPersistenceManager() { return dtm_.GetPersistenceManager(); }

private:
    CDTMBase& dtm_;
};
