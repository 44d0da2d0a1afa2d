#pragma once

#include <string>
#include <vector>

#include "DeviceModel/Profibus/ProfibusModule.h"

// The slots of the device, the modules that there are for them, and the user parameters that the master sends
// with them.
//
// Slots, modules and user parameters are filled at start-up, then only read. The selected modules may be read
// on any thread; everything about the configuration document belongs to the frame's thread.
class IProfibusModuleManager {
public:
    virtual ~IProfibusModuleManager() = default;

    // The configuration as a DPV0Configuration document. Set takes over the modules that the document selects
    // for the slots; false when it refuses them, and then nothing has changed.
    virtual std::wstring GetDPV0Configuration() = 0;
    virtual bool SetDPV0Configuration(const std::wstring& configuration) = 0;

    virtual LONG GetSlotCount() = 0;
    virtual CProfibusModuleSlots& GetSlots() = 0;
    virtual CProfibusModuleSlot* GetSlot(LONG number) = 0;  // null for an unknown number
    // The first slot of a number stays; so it is with modules.
    virtual void AddSlot(LONG number, const std::vector<LONG>& possibleModules, const std::wstring& name,
                         LONG selectedModule) = 0;

    virtual LONG GetModuleCount() = 0;
    virtual CProfibusModules& GetModules() = 0;
    virtual CProfibusModule* GetModule(LONG number) = 0;  // null for an unknown number
    virtual void AddModule(const std::wstring& name, LONG number, const std::wstring& configuration) = 0;

    virtual bool SetSelectedModule(LONG slot, LONG module) = 0;  // false for an unknown slot
    virtual LONG GetSelectedModule(LONG slot) = 0;               // NO_MODULE also for an unknown slot

    // Ids in the memory of the user parameters, in the order of the bytes that are sent.
    virtual const std::vector<LONG>& GetUserParameters() = 0;
    virtual void AddUserParameter(LONG id) = 0;
};
