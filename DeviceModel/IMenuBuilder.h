#pragma once

#include <string>
#include <vector>

#include "platform/system/Types.h"

class CMenuItemBase;
class CPrimitiveParameter;
struct IndexStep;

// Takes the description of the user interfaces' menus: each entry and sub-menu goes into the current menu.
// That is first the root menu, then each sub-menu, tab container or tab that is added, until its EndMenu.
// Tabs stand in tab containers only.
class IMenuBuilder {
public:
    virtual ~IMenuBuilder() = default;

    virtual void BeginRootMenu(const std::wstring& progId, LONG hideNavigation) = 0;  // 1 hides the tree

    virtual void AddParameterEntry(LONG parameterId, bool visible, bool readOnly, bool autoSize,
                                   LONG helpContextId, LONG controlWidth, bool instanceIcon) = 0;
    virtual void AddCustomDialogEntry(LONG id) = 0;
    virtual void AddFloatBarEntry(LONG parameterId, bool horizontal, bool visible, bool instanceIcon) = 0;
    virtual void AddMethodEntry(const std::wstring& methodName, bool visible) = 0;
    virtual void AddCaptionEntry(const std::wstring& text, bool visible) = 0;
    virtual void AddStaticTextEntry(const std::wstring& text, bool visible) = 0;
    virtual void AddNestedParameterEntry(LONG parameterId, const std::vector<IndexStep>& indexPath,
                                         bool visible, bool readOnly, bool instanceIcon) = 0;
    virtual void AddMenuRoles(LONG roles) = 0;

    virtual void AddSubMenuWithId(LONG id, const std::wstring& name, const std::wstring& label, bool visible,
                                  LONG helpContextId) = 0;
    virtual void AddSubMenu(const std::wstring& label, const std::wstring& name, bool visible) = 0;
    virtual void AddTabContainerWithId(LONG id, const std::wstring& name, const std::wstring& label,
                                       bool visible, LONG helpContextId) = 0;
    virtual void AddTabContainer(const std::wstring& label, const std::wstring& name, bool visible) = 0;
    virtual void AddTabWithId(LONG id, const std::wstring& name, const std::wstring& label, bool visible,
                              LONG helpContextId) = 0;
    virtual void AddTab(const std::wstring& label, const std::wstring& name, bool visible) = 0;
    virtual void EndSubMenu() = 0;  // the same as EndMenu
    virtual void EndMenu() = 0;

    // These answer null for what is not there.
    virtual CMenuItemBase* FindMenuItemById(LONG id) = 0;
    virtual CMenuItemBase* FindMenuItemByName(LONG roleMask, const std::wstring& progId,
                                              const std::wstring& name) = 0;
    virtual CPrimitiveParameter* GetPrimitiveParameter(LONG dataSet, LONG parameterId) = 0;

    virtual void AddImageEntry(const std::wstring& path) = 0;
    virtual void NextColumn() = 0;
    virtual void NextRow() = 0;
    virtual void SetVerticalDivider(bool divider) = 0;
};
