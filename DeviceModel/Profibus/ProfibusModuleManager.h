#pragma once

#include "DeviceModel/Profibus/IProfibusModuleManager.h"

class IChannelProtection;

// The configuration document, which the user interface for the DP-V0 configuration shows and sends back:
//
//   <DPV0Configuration>
//     <SlotList listCount="1">
//       <Slot slotID="1" slotName="Slot 1" selModuleID="1" isProtected="0">
//         <PossibleModule moduleID="1"/> ...
//       </Slot>
//     </SlotList>
//     <ModuleList listCount="9">
//       <Module moduleID="1" moduleName="..." moduleConfig=" 0x62,0x55"/> ...
//     </ModuleList>
//   </DPV0Configuration>
class CProfibusModuleManager : public IProfibusModuleManager {
public:
    // Comes before the first use of the configuration document, and lives as long as this object.
    void SetChannelManager(IChannelProtection* channels) { channels_ = channels; }

    std::wstring GetDPV0Configuration() override;
    bool SetDPV0Configuration(const std::wstring& configuration) override;

    LONG GetSlotCount() override { return static_cast<LONG>(slots_.size()); }
    CProfibusModuleSlots& GetSlots() override { return slots_; }
    CProfibusModuleSlot* GetSlot(LONG number) override;
    void AddSlot(LONG number, const std::vector<LONG>& possibleModules, const std::wstring& name,
                 LONG selectedModule) override;

    LONG GetModuleCount() override { return static_cast<LONG>(modules_.size()); }
    CProfibusModules& GetModules() override { return modules_; }
    CProfibusModule* GetModule(LONG number) override;
    void AddModule(const std::wstring& name, LONG number, const std::wstring& configuration) override;

    bool SetSelectedModule(LONG slot, LONG module) override;
    LONG GetSelectedModule(LONG slot) override;

    const std::vector<LONG>& GetUserParameters() override { return userParameters_; }
    void AddUserParameter(LONG id) override { userParameters_.push_back(id); }

    // While the frame has assigned one of the channels.
    bool IsConfigurationProtected();

private:
    IChannelProtection* channels_ = nullptr;
    CProfibusModuleSlots slots_;
    CProfibusModules modules_;
    std::vector<LONG> userParameters_;
};
