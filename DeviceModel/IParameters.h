#pragma once

#include "DeviceModel/IVirtualMemory.h"

// The data sets of the device model.
inline constexpr LONG DATASET_OFFLINE = 1;
inline constexpr LONG DATASET_ONLINE = 2;

// The memories of one device model by data-set number, one of them selected. Unregistered numbers and names
// throw.
class IParameters {
public:
    virtual ~IParameters() = default;

    // The memory stays the caller's. False when the number is taken.
    virtual bool AddVirtualMemory(IVirtualMemory* memory, LONG dataSet) = 0;
    virtual void SelectVirtualMemory(LONG dataSet) = 0;
    virtual void SelectMatchingVirtualMemory(IVirtualMemory* memory) = 0;  // by name
    virtual IVirtualMemory* GetVirtualMemory(LONG dataSet) = 0;
    virtual IVirtualMemory* GetSelectedVirtualMemory() = 0;  // null before the first selection
    virtual LONG GetSelectedDataSetNumber() = 0;
    // The one that the memories share; it guards the selection, too. Whoever works on a selection over
    // several steps holds it, but never over a read, a write, a dialog or a call to the frame.
    virtual CRITICAL_SECTION* GetCriticalSection() = 0;
    virtual bool IsDataSetModified(LONG dataSet) = 0;
};
