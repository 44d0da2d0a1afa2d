#include "DeviceModel/MenuBuilder.h"

#include <algorithm>
#include <stdexcept>

#include "DeviceModel/ICommonServices.h"
#include "DeviceModel/IParameters.h"
#include "DeviceModel/PrimitiveParameter.h"
#include "dtm/documents/UserInfo.h"
#include "dtm/runtime/BaseException.h"
#include "dtm/runtime/FdtEnumerations.h"

namespace {

constexpr LONG rootItemId = 999999;

enum Role : LONG {
    Observer = 1,
    Operator = 2,
    Maintenance = 4,
    PlanningEngineer = 8,
    OEMService = 16,
    Administrator = 32,
    Everybody = 63,
};

// Whoever has given roles to an item of the menu meant them.
void InheritRoles(CMenuItemBase& item, LONG roles) {
    if (!item.GetRoles()) item.AddRoles(roles);
    for (const auto& child : item.GetChildren()) InheritRoles(*child, roles);
}

}  // namespace

// --- Menus ---

void CMenuBuilder::BeginRootMenu(const std::wstring& progId, LONG hideNavigation) {
    auto item = std::make_unique<CMenuItemBase>(nullptr, rootItemId, L"", true);
    item->AddRoles(Everybody);
    rootMenus_.push_back({progId, hideNavigation == 1, std::move(item)});
    current_ = rootMenus_.back().item.get();
}

CMenuItemBase& CMenuBuilder::GetCurrentItem() {
    if (!current_) throw std::logic_error("There is no root menu");
    return *current_;
}

void CMenuBuilder::AddMenuRoles(LONG roles) {
    GetCurrentItem().AddRoles(roles);
}

LONG CMenuBuilder::RegisterAutomaticId(const std::wstring& name) {
    const LONG id = ++lastAutomaticId_;
    commonServices_.GetNameLookup()->AddName(id, name.empty() ? L"MenuItem" + std::to_wstring(id) : name);
    return id;
}

void CMenuBuilder::RegisterItem(CMenuItemBase& item, const std::wstring& name) {
    INameLookup& names = *commonServices_.GetNameLookup();
    if (!names.HasID(item.GetId())) names.AddName(item.GetId(), name);
    itemsById_[item.GetId()] = &item;
}

void CMenuBuilder::EnterChild(std::unique_ptr<CMenuItemBase> item) {
    CMenuItemBase* const entered = item.get();
    GetCurrentItem().AddChild(std::move(item));
    current_ = entered;
}

void CMenuBuilder::EnterTab(CTabContainerMenuItem& container, std::unique_ptr<CMenuItemBase> tab) {
    current_ = tab.get();
    container.AddTab(std::move(tab));
}

void CMenuBuilder::AddSubMenuWithId(LONG id, const std::wstring& name, const std::wstring& label,
                                    bool visible, LONG helpContextId) {
    EnterChild(std::make_unique<CMenuItemBase>(current_, id, label, visible, helpContextId));
    RegisterItem(*current_, name);
}

void CMenuBuilder::AddSubMenu(const std::wstring& label, const std::wstring& name, bool visible) {
    EnterChild(std::make_unique<CMenuItemBase>(current_, RegisterAutomaticId(name), label, visible));
}

void CMenuBuilder::AddTabContainerWithId(LONG id, const std::wstring& name, const std::wstring& label,
                                         bool visible, LONG helpContextId) {
    EnterChild(std::make_unique<CTabContainerMenuItem>(current_, id, label, visible, helpContextId));
    RegisterItem(*current_, name);
}

void CMenuBuilder::AddTabContainer(const std::wstring& label, const std::wstring& name, bool visible) {
    EnterChild(std::make_unique<CTabContainerMenuItem>(current_, RegisterAutomaticId(name), label, visible));
}

void CMenuBuilder::AddTabWithId(LONG id, const std::wstring& name, const std::wstring& label, bool visible,
                                LONG helpContextId) {
    auto* container = dynamic_cast<CTabContainerMenuItem*>(current_);
    if (!container) return;
    EnterTab(*container, std::make_unique<CMenuItemBase>(container, id, label, visible, helpContextId));
    RegisterItem(*current_, name);
}

void CMenuBuilder::AddTab(const std::wstring& label, const std::wstring& name, bool visible) {
    auto* container = dynamic_cast<CTabContainerMenuItem*>(current_);
    if (!container) return;
    EnterTab(*container,
             std::make_unique<CMenuItemBase>(container, RegisterAutomaticId(name), label, visible));
}

void CMenuBuilder::EndMenu() {
    CMenuItemBase* const parent = GetCurrentItem().GetParent();
    if (!parent) throw std::logic_error("A root menu has no end");
    if (!parent->GetParent()) InheritRoles(*current_, parent->GetRoles());
    current_ = parent;
}

// --- Entries ---

void CMenuBuilder::AddParameterEntry(LONG parameterId, bool visible, bool readOnly, bool autoSize,
                                     LONG helpContextId, LONG controlWidth, bool instanceIcon) {
    GetCurrentItem().AddEntry({.kind = MenuEntry::Parameter,
                               .id = parameterId,
                               .visible = visible,
                               .readOnly = readOnly,
                               .autoSize = autoSize,
                               .controlWidth = controlWidth,
                               .helpContextId = helpContextId,
                               .instanceIcon = instanceIcon});
}

void CMenuBuilder::AddCustomDialogEntry(LONG id) {
    GetCurrentItem().AddEntry({.kind = MenuEntry::CustomDialog, .id = id});
}

void CMenuBuilder::AddFloatBarEntry(LONG parameterId, bool horizontal, bool visible, bool instanceIcon) {
    GetCurrentItem().AddEntry({.kind = MenuEntry::FloatBar,
                               .id = parameterId,
                               .visible = visible,
                               .horizontal = horizontal,
                               .instanceIcon = instanceIcon});
}

void CMenuBuilder::AddMethodEntry(const std::wstring& methodName, bool visible) {
    GetCurrentItem().AddEntry({.kind = MenuEntry::Method, .text = methodName, .visible = visible});
}

void CMenuBuilder::AddCaptionEntry(const std::wstring& text, bool visible) {
    GetCurrentItem().AddEntry({.kind = MenuEntry::Caption, .text = text, .visible = visible});
}

void CMenuBuilder::AddStaticTextEntry(const std::wstring& text, bool visible) {
    GetCurrentItem().AddEntry({.kind = MenuEntry::StaticText, .text = text, .visible = visible});
}

void CMenuBuilder::AddNestedParameterEntry(LONG parameterId, const std::vector<IndexStep>& indexPath,
                                           bool visible, bool readOnly, bool instanceIcon) {
    GetCurrentItem().AddEntry({.kind = MenuEntry::NestedParameter,
                               .id = parameterId,
                               .visible = visible,
                               .readOnly = readOnly,
                               .indexPath = indexPath,
                               .instanceIcon = instanceIcon});
}

void CMenuBuilder::AddImageEntry(const std::wstring& path) {
    GetCurrentItem().AddEntry({.kind = MenuEntry::Image, .text = path});
}

void CMenuBuilder::NextColumn() {
    GetCurrentItem().AddEntry({.kind = MenuEntry::NextColumn});
    current_->SetTwoColumns();
}

void CMenuBuilder::NextRow() {
    GetCurrentItem().AddEntry({.kind = MenuEntry::NextRow});
    current_->SetTwoColumns();
}

void CMenuBuilder::SetVerticalDivider(bool divider) {
    GetCurrentItem().SetVerticalDivider(divider);
    current_->SetTwoColumns();
}

// --- Finding ---

const CMenuBuilder::RootMenu* CMenuBuilder::FindRootMenu(const std::wstring& progId) const {
    const auto found = std::ranges::find(rootMenus_, progId, &RootMenu::progId);
    return found == rootMenus_.end() ? nullptr : &*found;
}

CMenuItemBase* CMenuBuilder::FindMenuItem(LONG roleMask, CMenuItemBase& start, LONG id) {
    if (start.GetId() == id && (start.GetRoles() & roleMask)) return &start;
    for (const auto& child : start.GetChildren()) {
        if (CMenuItemBase* found = FindMenuItem(roleMask, *child, id)) return found;
    }
    return nullptr;
}

CMenuItemBase* CMenuBuilder::FindMenuItemById(LONG id) {
    const auto found = itemsById_.find(id);
    return found == itemsById_.end() ? nullptr : found->second;
}

CMenuItemBase* CMenuBuilder::FindMenuItemByName(LONG roleMask, const std::wstring& progId,
                                                const std::wstring& name) {
    const RootMenu* root = FindRootMenu(progId);
    INameLookup& names = *commonServices_.GetNameLookup();
    if (!root || !names.HasName(name)) return nullptr;
    return FindMenuItem(roleMask, *root->item, names.GetIDForName(name));
}

CPrimitiveParameter* CMenuBuilder::GetPrimitiveParameter(LONG dataSet, LONG parameterId) {
    return dynamic_cast<CPrimitiveParameter*>(
        parameters_.GetVirtualMemory(dataSet)->GetParameter(parameterId));
}

// --- Users ---

LONG CMenuBuilder::GetUserRoleMask(const CUserInfo& user) {
    LONG roles = 0;
    switch (user.GetUserLevel()) {
        case UserLevel::Observer: roles = Observer; break;
        case UserLevel::Operator: roles = Operator; break;
        case UserLevel::Maintenance: roles = Maintenance; break;
        case UserLevel::PlanningEngineer: roles = PlanningEngineer; break;
    }
    try {
        if (user.IsAdministrator()) roles |= Administrator;
        if (user.IsOEMService()) roles |= OEMService;
    } catch (const CBaseException&) {
        // The frame has not told the user yet, who then has no further roles.
    }
    return roles;
}
