#pragma once

#include <map>

#include "DeviceModel/IMenuBuilder.h"
#include "DeviceModel/MenuItemBase.h"

class CUserInfo;
class ICommonServices;
class IParameters;

// Keeps the menus that the device model describes, one tree for each user interface.
//
// An entry or sub-menu before the first root menu throws, as does an EndMenu too many.
class CMenuBuilder : public IMenuBuilder {
public:
    CMenuBuilder(IParameters& parameters, ICommonServices& commonServices);

    void BeginRootMenu(const std::wstring& progId, LONG hideNavigation) override;

    void AddParameterEntry(LONG parameterId, bool visible, bool readOnly, bool autoSize, LONG helpContextId,
                           LONG controlWidth, bool instanceIcon) override;
    void AddCustomDialogEntry(LONG id) override;
    void AddFloatBarEntry(LONG parameterId, bool horizontal, bool visible, bool instanceIcon) override;
    void AddMethodEntry(const std::wstring& methodName, bool visible) override;
    void AddCaptionEntry(const std::wstring& text, bool visible) override;
    void AddStaticTextEntry(const std::wstring& text, bool visible) override;
    void AddNestedParameterEntry(LONG parameterId, const std::vector<IndexStep>& indexPath, bool visible,
                                 bool readOnly, bool instanceIcon) override;
    void AddMenuRoles(LONG roles) override;

    void AddSubMenuWithId(LONG id, const std::wstring& name, const std::wstring& label, bool visible,
                          LONG helpContextId) override;
    void AddSubMenu(const std::wstring& label, const std::wstring& name, bool visible) override;
    void AddTabContainerWithId(LONG id, const std::wstring& name, const std::wstring& label, bool visible,
                               LONG helpContextId) override;
    void AddTabContainer(const std::wstring& label, const std::wstring& name, bool visible) override;
    void AddTabWithId(LONG id, const std::wstring& name, const std::wstring& label, bool visible,
                      LONG helpContextId) override;
    void AddTab(const std::wstring& label, const std::wstring& name, bool visible) override;
    void EndSubMenu() override { EndMenu(); }
    void EndMenu() override;

    CMenuItemBase* FindMenuItemById(LONG id) override;
    CMenuItemBase* FindMenuItemByName(LONG roleMask, const std::wstring& progId,
                                      const std::wstring& name) override;
    CPrimitiveParameter* GetPrimitiveParameter(LONG dataSet, LONG parameterId) override;

    void AddImageEntry(const std::wstring& path) override;
    void NextColumn() override;
    void NextRow() override;
    void SetVerticalDivider(bool divider) override;

    static LONG GetUserRoleMask(const CUserInfo& user);

private:
    struct RootMenu {
        std::wstring progId;
        bool hideNavigation;
        std::unique_ptr<CMenuItemBase> item;
    };

    CMenuItemBase& GetCurrentItem();
    LONG RegisterAutomaticId(const std::wstring& name);
    void RegisterItem(CMenuItemBase& item, const std::wstring& name);
    // Make the new item the current one.
    void EnterChild(std::unique_ptr<CMenuItemBase> item);
    void EnterTab(CTabContainerMenuItem& container, std::unique_ptr<CMenuItemBase> tab);

    const RootMenu* FindRootMenu(const std::wstring& progId) const;
    // Looks at the item and below it, but not into tabs.
    static CMenuItemBase* FindMenuItem(LONG roleMask, CMenuItemBase& start, LONG id);

    IParameters& parameters_;
    ICommonServices& commonServices_;
    std::vector<RootMenu> rootMenus_;
    CMenuItemBase* current_ = nullptr;
    LONG lastAutomaticId_ = 1000000;
    std::map<LONG, CMenuItemBase*> itemsById_;  // those whose description gives them an id
};
