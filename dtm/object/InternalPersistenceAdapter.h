#pragma once

#include <atomic>

#include "dtm/documents/DeviceType.h"
#include "dtm/object/FunctionManager.h"
#include "dtm/object/IDTMStatus.h"
#include "dtm/object/IInternalPersistenceAdapter.h"

// Reads and writes the DTM-level values of the data set where they live: the status, the device type, and the
// functions that come with it.
class CInternalPersistenceAdapter : public IInternalPersistenceAdapter {
public:
    CInternalPersistenceAdapter(IDTMStatus& status, CDeviceType& deviceType, CFunctionManager& functions)
        : status_(status), deviceType_(deviceType), functions_(functions) {}

    bool IsModified() override { return modified_ || deviceType_.IsModified(); }
    void SetModified() override { modified_ = true; }
    void ClearModified() override {
        modified_ = false;
        deviceType_.ClearModified();
    }
    std::wstring GetDeviceTypeXML() override { return deviceType_.WriteToXML(); }
    LONG GetDataSetState() override { return status_.GetDataSetState(); }
    bool GetModifiedInDevice() override { return status_.GetIsModifiedInDevice(); }
    void SetModifiedInDevice(bool modified) override { status_.SetIsModifiedInDevice(modified); }
    void SetDataSetState(LONG state) override { status_.SetDataSetState(state); }
    void SetDeviceType(CDeviceType& deviceType) override { deviceType.CopyTo(deviceType_); }
    bool HasNoDeviceType() override { return !deviceType_.GetDocument(); }
    void RemoveFunctions() override { functions_.RemoveFunctions(); }

private:
    IDTMStatus& status_;
    CDeviceType& deviceType_;
    CFunctionManager& functions_;
    std::atomic<bool> modified_ = true;
};
