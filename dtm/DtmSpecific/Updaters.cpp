#include "dtm/DtmSpecific/Updaters.h"

#include <algorithm>
#include <span>

#include "DeviceModel/EnumParameter.h"
#include "DeviceModel/IMenuBuilder.h"
#include "DeviceModel/IVirtualMemory.h"
#include "DeviceModel/MenuItemBase.h"
#include "dtm/DtmSpecific/CardVersion.h"
#include "dtm/DtmSpecific/DeviceTypes.h"
#include "interfaces/ActuatorParameters.h"
#include "platform/system/FormatText.h"

namespace {

using namespace ActuatorParameter;

constexpr wchar_t onlineTree[] = L"TalvexOnline.UICtrl";
constexpr wchar_t offlineTree[] = L"Dravik.UICtrl";
constexpr LONG administrator = 32;  // sees every page

ULONG GetValue(IVirtualMemory& memory, LONG id) {
    return memory.GetPrimitiveParameter(id)->GetValueWrapper()->GetUInt32();
}

// What a hidden one says is of another actuator or card.
bool HasOption(IVirtualMemory& memory, LONG id) {
    return memory.GetPrimitiveParameter(id)->IsVisible() && GetValue(memory, id) == 1;
}

// Each change is told to the open pages, so nothing is set that is so already.
void Show(IVirtualMemory& memory, LONG id, bool visible) {
    CPrimitiveParameter& parameter = *memory.GetPrimitiveParameter(id);
    if (parameter.IsVisible() != visible) parameter.SetVisible(visible);
}

struct IdRange {
    constexpr IdRange(LONG id) : first(id), last(id) {}
    constexpr IdRange(LONG first, LONG last) : first(first), last(last) {}

    LONG first;
    LONG last;
};

void Show(IVirtualMemory& memory, std::span<const IdRange> ranges, bool visible) {
    for (const IdRange& range : ranges) {
        for (LONG id = range.first; id <= range.last; ++id) Show(memory, id, visible);
    }
}

// In the tree that shows this memory: the connected actuator may have what the stored one lacks.
void ShowPage(IMenuBuilder* menus, IVirtualMemory& memory, const std::wstring& name, bool visible) {
    if (!menus) return;
    CMenuItemBase* page = memory.IsOnline()
                              ? menus->FindMenuItemByName(administrator, onlineTree, name + L"Online")
                              : menus->FindMenuItemByName(administrator, offlineTree, name + L"Offline");
    if (page) page->SetVisible(visible);
}

}  // namespace

// --- The actuator's type and card ---

namespace {

enum class Card { any, newer };

struct TypeRule {
    std::initializer_list<LONG> types;  // of actuators
    bool includes;                      // they have the parameters, or all others do
    Card card;
    std::initializer_list<IdRange> parameters;
    const wchar_t* page = nullptr;
};

constexpr bool only = true;
constexpr bool allBut = false;

// clang-format off
constexpr TypeRule typeRules[] = {
    {{8, 18},                only,   Card::any,   {9, 55}},
    {{20},                   allBut, Card::any,   {8, 10, 11, 21, 22, 23, 17, 19, 12}},
    {{2, 5, 14, 20},         allBut, Card::any,   {59, 58, 57, 56, 38, 37, 36, 35}},
    {{6, 8, 11, 17, 18, 21}, only,   Card::any,   {62}},
    {{2, 5, 9, 10},          allBut, Card::any,   {61, 60, 71, 73}},
    {{20, 23},               allBut, Card::any,   {108, 107}},
    {{6, 8, 17, 18},         only,   Card::any,   {77, 78, 79, 80}, L"Torque"},
    {{6, 8},                 only,   Card::newer, {144, 146, 147, 148}},
    {{6, 8, 17, 18, 21, 23}, only,   Card::newer, {{118, 129}, 142, 143, 145, {149, 151}, {153, 157}, {165, 173}}, L"Protection"},
    {{6, 8, 17, 18, 20, 21, 23}, only, Card::newer, {152}},
    {{8, 18},                only,   Card::newer, {{110, 117}}},
    {{6, 8},                 only,   Card::newer, {174, 175}},
    {{6},                    only,   Card::newer, {159, 158}},
};
// clang-format on

void ShowInterrupterTimer(IVirtualMemory& memory) {
    constexpr IdRange interrupterTimer[] = {{160, 164}};
    Show(memory, interrupterTimer, HasOption(memory, interruptOption));
}

void ShowRelays5To8(IVirtualMemory& memory) {
    constexpr IdRange relays5To8[] = {{130, 141}};
    Show(memory, relays5To8, HasOption(memory, relayOption));
}

void SetCloseInterlockEntries(IVirtualMemory& memory, LONG type) {
    auto& interlock = dynamic_cast<CEnumParameter&>(*memory.GetPrimitiveParameter(60));
    const std::wstring ending = type == 9 || type == 10 ? L"_jd" : L"";
    std::vector<CPossibleEnumValue> entries;
    for (const ULONG value : {0, 1}) {
        entries.push_back(
            {value, FormatText(L"var_IDATA3_Close_Interlock_input_enum_%u", value) + ending, L""});
    }
    interlock.SetPossibleValues(std::move(entries));
    if (!interlock.IsPossibleValue(interlock.GetValue())) interlock.SetValue(1);
}

std::vector<CPossibleEnumValue> MakeRelayFunctions(bool isNewestCard) {
    std::vector<CPossibleEnumValue> entries;
    for (ULONG value = 0; value < (isNewestCard ? 28 : 31); ++value) {
        entries.push_back({value, FormatText(L"var_Afun_relay_enum_%X", value), L""});
    }
    if (isNewestCard) entries.push_back({28, L"var_Afun_relay_enum_Not_Supported", L""});
    return entries;
}

void SetRelayFunctions(IVirtualMemory& memory, bool isNewestCard) {
    constexpr LONG relays[] = {118, 120, 122, 124, 130, 132, 134, 136};
    static const std::vector<CPossibleEnumValue> ofNewestCard = MakeRelayFunctions(true);
    static const std::vector<CPossibleEnumValue> ofOtherCards = MakeRelayFunctions(false);
    for (const LONG id : relays) {
        dynamic_cast<CEnumParameter&>(*memory.GetPrimitiveParameter(id))
            .SetPossibleValues(isNewestCard ? ofNewestCard : ofOtherCards);
    }
}

}  // namespace

void CUpdater_var_Actuator_Type::Update() {
    const auto type = static_cast<LONG>(GetValue(*memory_, actuatorType));
    const CardFeatures card =
        GetCardFeatures(memory_->GetPrimitiveParameter(cardVersion)->GetEngineeringValue());
    SetCloseInterlockEntries(*memory_, type);
    for (const TypeRule& rule : typeRules) {
        const bool visible = (std::ranges::count(rule.types, type) > 0) == rule.includes &&
                             (rule.card == Card::any || card.isNewer);
        Show(*memory_, {rule.parameters.begin(), rule.parameters.size()}, visible);
        if (rule.page) ShowPage(context_, *memory_, rule.page, visible);
    }
    ShowInterrupterTimer(*memory_);
    ShowRelays5To8(*memory_);
    SetRelayFunctions(*memory_, card.isNewest);
}

void CUpdater_var_VORT_software_version::Update() {
    constexpr IdRange newFeatures[] = {{118, 175}};
    const bool isSingle = IsSingleDevice(GetValue(*memory_, deviceType));
    if (IsOldDevice(isSingle, memory_->GetPrimitiveParameter(cardVersion)->GetEngineeringValue())) {
        Show(*memory_, newFeatures, false);
        ShowPage(context_, *memory_, L"Protection", false);
    }
    memory_->NotifyText(UI_NOTIFY_VALUE_CHANGED, L"");
}

// --- Single parameters ---

void CUpdater_var_Device_Type::Update() {
    constexpr LONG lumcorParameters[] = {1120, 1121, 1122, 1123};
    const DeviceTypeRow* type = FindDeviceTypeRow(GetValue(*memory_, deviceType));
    const bool isSingle = type && type->isSingle;
    if (isSingle) Show(*memory_, 76, false);
    Show(*memory_, redundancy, !isSingle);
    Show(*memory_, 74, isSingle);
    Show(*memory_, analogueInput, isSingle);
    if (!type || !std::ranges::all_of(lumcorParameters, [&](LONG id) { return memory_->HasParameter(id); })) {
        return;
    }
    for (const LONG id : lumcorParameters) Show(*memory_, id, type->hasLumcorBlock);
}

void CUpdater_var_ACTCON::Update() {
    CPrimitiveParameter& position = *memory_->GetPrimitiveParameter(demandedPosition);
    const LONG handling =
        GetValue(*memory_, command) != 0 ? CPrimitiveParameter::ReadWrite : CPrimitiveParameter::Read;
    if (position.GetHandling() != handling) position.SetHandling(handling);
}

void CUpdater_var_KONFIG_4::Update() {
    ShowInterrupterTimer(*memory_);
}

void CUpdater_var_XCONFIG_0::Update() {
    ShowRelays5To8(*memory_);
}

void CUpdaterLumcorFlag::Update() {
    constexpr IdRange lumcorParameters[] = {{1120, 1123}};
    Show(*memory_, lumcorParameters, GetValue(*memory_, lumcorFlag) == 1);
}

void CUpdaterPrmcmdFlag::Update() {
    for (LONG id = 1033; id <= 1039; ++id) {
        memory_->GetPrimitiveParameter(id)->SetReadOnly(GetValue(*memory_, prmcmdFlag) == 0);
    }
}

// --- Their parameters ---

void AttachUpdaters(IVirtualMemory& memory, IOperations* operations) {
    const auto attach = [&]<class Updater>(LONG id, std::type_identity<Updater>) {
        memory.GetPrimitiveParameter(id)->AddUpdater(std::make_unique<Updater>(&memory, operations, nullptr));
    };
    attach(deviceType, std::type_identity<CUpdater_var_Device_Type>());
    attach(actuatorType, std::type_identity<CUpdater_var_Actuator_Type>());
    attach(command, std::type_identity<CUpdater_var_ACTCON>());
    attach(interruptOption, std::type_identity<CUpdater_var_KONFIG_4>());
    attach(relayOption, std::type_identity<CUpdater_var_XCONFIG_0>());
}
