#pragma once

#include <map>

#include "platform/atl/OwnedHandles.h"
#include "platform/atl/WindowImpl.h"
#include "ui/framework/INavigationArea.h"
#include "ui/framework/IconMapping.h"
#include "ui/framework/areas/PopupHandler.h"

// The tree in the splitter's left pane. Its notifications reach it through the control's window, which
// reflects them.
class CNavigationArea final : public CWindowImpl<CNavigationArea>, public INavigationArea {
public:
    static constexpr CWndClassInfo classInfo{.superclass = L"SysTreeView32"};

    HWND Create(HWND splitter);
    void SetController(IUIController* controller) { controller_ = controller; }

    // INavigationArea
    HWND GetWindowHandle() override { return m_hWnd; }
    void Enable(bool enable) override { EnableWindow(enable); }
    NavigationEntry* AddEntry(LONG viewId, const std::wstring& label, HTREEITEM parent,
                              HTREEITEM after) override;
    bool RemoveEntry(HTREEITEM item) override;
    void RemoveChildEntries(HTREEITEM item) override;
    void RemoveAllEntries() override;
    NavigationEntry* GetEntry(HTREEITEM item) override;
    NavigationEntry* FindEntryByTag(const std::wstring& tag) override;
    HTREEITEM FindItemByViewId(LONG viewId) override;
    bool SelectView(LONG viewId) override;
    void ExpandAll() override;
    void CollapseAll() override;
    void SetStateIconMode(LONG mode) override;
    void RefreshViewState(LONG viewId) override;
    void ApplyViewStates(const std::wstring& document) override;
    LONG GetOverallState() override;
    void ResetStateIcons() override;
    void SetStateIcon(LONG state, int iconId) override;
    void SetPopupHandler(std::unique_ptr<CPopupHandler> handler) override;

private:
    BOOL ProcessWindowMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam, LRESULT& result,
                              DWORD map) override;
    LRESULT OnSelectionChanged(int id, NMHDR* header, BOOL& handled);
    LRESULT OnRightClick(int id, NMHDR* header, BOOL& handled);
    LRESULT OnMenuCommand(UINT message, WPARAM wParam, LPARAM lParam, BOOL& handled);
    LRESULT OnHelp(UINT message, WPARAM wParam, LPARAM lParam, BOOL& handled);

    LONG ComputeState(HTREEITEM item);
    void ShowImageOf(LONG state, HTREEITEM item);

    IUIController* controller_ = nullptr;
    std::map<HTREEITEM, NavigationEntry> entries_;
    LONG mode_ = StateIconMode::None;
    ImageListPtr images_;
    CIconMapping imageOfState_;
    std::unique_ptr<CPopupHandler> popupHandler_;
};
