#pragma once

#include <map>

#include "DeviceModel/IMenuBuilder.h"
#include "DeviceModel/MenuItemBase.h"
#include "DeviceModel/UIServiceBase.h"
#include "platform/xml/Dom.h"

// Keeps the menus that the device model describes, one tree for each user interface, and makes the layouts of
// the user interfaces from them. Users get the menus of their roles only.
//
// An entry or sub-menu before the first root menu throws, as does an EndMenu too many.
class CMenuBuilder : public CUIServiceBase, public IMenuBuilder {
public:
    using CUIServiceBase::CUIServiceBase;

    // What is not there, is not meant for the user or cannot be built is left out of these.
    std::wstring GetLayoutDescription(const CUserInfo& user, const std::wstring& progId,
                                      LONG dataSet) override;
    std::wstring GetViewLayoutDescription(const CUserInfo& user, const std::wstring& progId, LONG dataSet,
                                          LONG viewId) override;
    // Whether a page without controls shows the device. For the start of the device model.
    void SetDevicePicturePlaceholder(bool show) { fillsEmptyPages_ = show; }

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

    static IXMLDOMDocument2Ptr CreateLayout(const RootMenu* root);
    const RootMenu* FindRootMenu(const std::wstring& progId) const;
    // Looks at the item and below it, but not into tabs.
    static CMenuItemBase* FindMenuItem(LONG roleMask, CMenuItemBase& start, LONG id);

    std::vector<RootMenu> rootMenus_;
    CMenuItemBase* current_ = nullptr;
    LONG lastAutomaticId_ = 1000000;
    bool fillsEmptyPages_ = true;
    std::map<LONG, CMenuItemBase*> itemsById_;  // those whose description gives them an id
};
