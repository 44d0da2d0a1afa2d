#pragma once

#include <atomic>
#include <memory>
#include <string>
#include <vector>

#include "DeviceModel/Command.h"
#include "platform/system/Types.h"

// One control of a page, or a step to the place of the next one.
struct MenuEntry {
    enum Kind {
        Parameter,
        Method,
        Caption,
        StaticText,
        NestedParameter,  // reached from `id` on the index path
        Image,
        FloatBar,
        NextColumn,
        NextRow,
        CustomDialog,
    };

    Kind kind;
    LONG id = 0;             // of the parameter or custom dialog
    std::wstring text = {};  // a method's name, the text or the path of a picture
    bool visible = true;
    bool readOnly = false;
    std::vector<IndexStep> indexPath = {};
    bool horizontal = true;
    bool autoSize = false;
    LONG controlWidth = -1;   // -1: none
    LONG helpContextId = -1;  // -1: none
    bool instanceIcon = false;
};

// An entry of a user interface's navigation tree with the page that it opens. The trees are described while
// the device model starts; later only the visibility changes, from any thread.
class CMenuItemBase {
public:
    using Items = std::vector<std::unique_ptr<CMenuItemBase>>;

    // The label is a text, or a text key in braces. A root item has no parent.
    CMenuItemBase(CMenuItemBase* parent, LONG id, const std::wstring& label, bool visible,
                  LONG helpContextId = -1)
        : parent_(parent), id_(id), label_(label), visible_(visible), helpContextId_(helpContextId) {}
    virtual ~CMenuItemBase() = default;
    CMenuItemBase(const CMenuItemBase&) = delete;
    CMenuItemBase& operator=(const CMenuItemBase&) = delete;

    void AddChild(std::unique_ptr<CMenuItemBase> child) { children_.push_back(std::move(child)); }
    const Items& GetChildren() const { return children_; }
    virtual void AddEntry(const MenuEntry& entry) { entries_.push_back(entry); }
    const std::vector<MenuEntry>& GetEntries() const { return entries_; }

    CMenuItemBase* GetParent() const { return parent_; }
    LONG GetId() const { return id_; }
    const std::wstring& GetLabel() const { return label_; }
    LONG GetHelpContextId() const { return helpContextId_; }

    void SetVisible(bool visible) { visible_ = visible; }
    bool IsVisible() const { return visible_; }

    // One bit for each kind of user who may see the item.
    void AddRoles(LONG roles) { roles_ |= roles; }
    LONG GetRoles() const { return roles_; }

    // Whether the page has two columns, and whether a line stands between them.
    void SetTwoColumns() { twoColumns_ = true; }
    bool HasTwoColumns() const { return twoColumns_; }
    void SetVerticalDivider(bool divider) { verticalDivider_ = divider; }
    bool HasVerticalDivider() const { return verticalDivider_; }

private:
    CMenuItemBase* const parent_;
    const LONG id_;
    const std::wstring label_;
    std::atomic<bool> visible_;
    LONG roles_ = 0;
    Items children_;
    std::vector<MenuEntry> entries_;
    bool twoColumns_ = false;
    bool verticalDivider_ = true;
    const LONG helpContextId_;
};

// A page of tabs. Its tabs are pages themselves, but no children, and it has no controls of its own.
class CTabContainerMenuItem : public CMenuItemBase {
public:
    using CMenuItemBase::CMenuItemBase;

    void AddEntry(const MenuEntry&) override {}
    void AddTab(std::unique_ptr<CMenuItemBase> tab) { tabs_.push_back(std::move(tab)); }
    const Items& GetTabs() const { return tabs_; }

private:
    Items tabs_;
};
