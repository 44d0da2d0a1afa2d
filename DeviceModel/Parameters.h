#pragma once

#include <map>

#include "DeviceModel/IParameters.h"

// The memories of one device model. Whoever does several things with the selected one fetches it once.
class CParameters : public IParameters {
public:
    bool AddVirtualMemory(IVirtualMemory* memory, LONG dataSet) override;
    void SelectVirtualMemory(LONG dataSet) override;
    void SelectMatchingVirtualMemory(IVirtualMemory* memory) override;
    IVirtualMemory* GetVirtualMemory(LONG dataSet) override;
    IVirtualMemory* GetSelectedVirtualMemory() override;
    LONG GetSelectedDataSetNumber() override;
    CRITICAL_SECTION* GetCriticalSection() override { return &lock_; }
    bool IsDataSetModified(LONG dataSet) override;

private:
    using Memories = std::map<LONG, IVirtualMemory*>;

    Memories::iterator FindByName(const std::wstring& name);

    // Guards the two below, the bytes of the memories and the entries of their enumerations. Taken inside it
    // are the locks of the log and the language, and during an edit those of the audit service, the UI
    // manager and the hidden window. Nobody outside the device model is called.
    CRITICAL_SECTION lock_;
    Memories memories_;
    IVirtualMemory* selected_ = nullptr;
};
