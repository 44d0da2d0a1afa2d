#pragma once

#include "ui/framework/views/TabbedControl.h"
#include "ui/framework/views/ViewDialog.h"

// A view of several pages, each a view of its own behind a tab. The current page gets what the view gets, and
// the edit model hears of each page that is shown as of any view.
class CTabbedApplicationViewBase : public CViewDialog, private ITabChangedHandler {
public:
    bool AddPage(const std::wstring& label,
                 WindowPtr<IApplicationView> page);  // once the view has its window

    void OnActivate() override;
    void OnDeactivate() override;
    void OnUpdateUI(LONG kind, const std::wstring& payload) override;
    std::wstring GetControlList() override;
    void UpdateFromControlData(const std::wstring& document) override;
    void RefreshControls() override;
    void UpdateViewState(ULONG) override {}
    LONG GetViewState() override;  // that of the worst page

    void AddToolTip(HWND, const std::wstring&) override {}
    void RemoveToolTip(HWND) override {}
    bool GetScrollOffset(POINT*) override { return false; }
    void SetScrollOffset(POINT) override {}
    void PropagateHostWindow() override {}

protected:
    explicit CTabbedApplicationViewBase(int dialogId) : CViewDialog(dialogId) {}
    BOOL ProcessWindowMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam, LRESULT& result,
                              DWORD map) override;

private:
    LRESULT OnInitDialog(UINT message, WPARAM, LPARAM, BOOL& handled);
    LRESULT OnSize(UINT message, WPARAM, LPARAM size, BOOL& handled);
    void OnTabChanged(IApplicationView* shown, IApplicationView* hidden) override;

    CTabbedControl tabs_{*this};
};

class CGenericTabbedApplicationView : public CTabbedApplicationViewBase {
public:
    CGenericTabbedApplicationView() : CTabbedApplicationViewBase(emptyViewDialog) {}
};
