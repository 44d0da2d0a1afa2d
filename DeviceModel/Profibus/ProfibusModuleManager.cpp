#include "DeviceModel/Profibus/ProfibusModuleManager.h"

#include "DeviceModel/Profibus/IChannelProtection.h"
#include "dtm/runtime/CatchLadder.h"
#include "dtm/runtime/Conversions.h"
#include "dtm/runtime/XMLLoader.h"
#include "dtm/runtime/XMLUtilities.h"

namespace {

constexpr wchar_t emptyConfiguration[] =
    L"<DPV0Configuration>  <SlotList listCount='0'>  </SlotList>  <ModuleList listCount='0'>  </ModuleList>"
    L"</DPV0Configuration>";

std::wstring ToText(LONG number) {
    return CConversions::to_string(number);
}

template <class Map>
auto FindItem(Map& map, LONG number) {
    const auto found = map.find(number);
    return found == map.end() ? nullptr : &found->second;
}

}  // namespace

// --- The document ---

bool CProfibusModuleManager::IsConfigurationProtected() {
    return channels_->IsAnyChannelProtected();
}

std::wstring CProfibusModuleManager::GetDPV0Configuration() {
    std::wstring text = emptyConfiguration;
    LogFailures({}, [&] {
        const IXMLDOMDocument2Ptr document =
            GetXMLLoader().LoadFromString(emptyConfiguration, false, GetNullNamespaceManager());
        const auto append = [&](IXMLDOMNode* parent, const wchar_t* name, auto attributes) {
            return parent->appendChild(CXMLUtilities::CreateElement(document, name, L"", attributes));
        };
        using Attributes = std::initializer_list<std::pair<const wchar_t*, std::wstring>>;

        const std::wstring isProtected = CConversions::to_string(IsConfigurationProtected());
        const IXMLDOMElementPtr slots = document->selectSingleNode(L"/DPV0Configuration/SlotList");
        slots->setAttribute(L"listCount", _bstr_t(ToText(GetSlotCount())));
        for (const auto& [number, slot] : slots_) {
            const LONG selected = slot.HasSelectedModule() ? slot.GetSelectedModule() : 1;
            const IXMLDOMNodePtr element = append(slots, L"Slot",
                                                  Attributes{{L"slotID", ToText(number)},
                                                             {L"slotName", slot.GetName()},
                                                             {L"selModuleID", ToText(selected)},
                                                             {L"isProtected", isProtected}});
            for (const LONG module : slot.GetPossibleModules()) {
                append(element, L"PossibleModule", Attributes{{L"moduleID", ToText(module)}});
            }
        }
        const IXMLDOMElementPtr modules = document->selectSingleNode(L"/DPV0Configuration/ModuleList");
        modules->setAttribute(L"listCount", _bstr_t(ToText(GetModuleCount())));
        for (const auto& [number, module] : modules_) {
            append(modules, L"Module",
                   Attributes{{L"moduleID", ToText(number)},
                              {L"moduleName", module.GetName()},
                              {L"moduleConfig", module.GetConfiguration()}});
        }
        text = document->Getxml().str();
    });
    return text;
}

bool CProfibusModuleManager::SetDPV0Configuration(const std::wstring& configuration) {
    bool accepted = false;
    LogFailures({}, [&] {
        if (IsConfigurationProtected()) return;
        const IXMLDOMDocument2Ptr document =
            GetXMLLoader().LoadFromString(configuration, false, GetNullNamespaceManager());
        // All are read before the first one is selected, since any of them may be refused.
        std::vector<std::pair<LONG, LONG>> selection;
        const IXMLDOMNodeListPtr slots = document->selectNodes(L"//Slot");
        while (const IXMLDOMNodePtr slot = slots->nextNode()) {
            selection.emplace_back(
                CConversions::to_long(CXMLUtilities::GetNodeValue(slot, L"@slotID", false)),
                CConversions::to_long(CXMLUtilities::GetNodeValue(slot, L"@selModuleID", false)));
        }
        for (const auto& [slot, module] : selection) SetSelectedModule(slot, module);
        accepted = true;
    });
    return accepted;
}

// --- Slots and modules ---

CProfibusModuleSlot* CProfibusModuleManager::GetSlot(LONG number) {
    return FindItem(slots_, number);
}

void CProfibusModuleManager::AddSlot(LONG number, const std::vector<LONG>& possibleModules,
                                     const std::wstring& name, LONG selectedModule) {
    slots_.try_emplace(number, number, name, possibleModules, selectedModule);
}

CProfibusModule* CProfibusModuleManager::GetModule(LONG number) {
    return FindItem(modules_, number);
}

void CProfibusModuleManager::AddModule(const std::wstring& name, LONG number,
                                       const std::wstring& configuration) {
    modules_.try_emplace(number, name, number, configuration);
}

bool CProfibusModuleManager::SetSelectedModule(LONG slot, LONG module) {
    CProfibusModuleSlot* const found = GetSlot(slot);
    if (found) found->SetSelectedModule(module);
    return found != nullptr;
}

LONG CProfibusModuleManager::GetSelectedModule(LONG slot) {
    const CProfibusModuleSlot* const found = GetSlot(slot);
    return found ? found->GetSelectedModule() : NO_MODULE;
}
