#pragma once

#include <string>
#include <vector>

#include "platform/atl/OwnedHandles.h"
#include "platform/atl/WindowImpl.h"
#include "ui/framework/IApplicationView.h"

class ITabChangedHandler {
public:
    virtual void OnTabChanged(IApplicationView* shown, IApplicationView* hidden) = 0;  // either may be null

protected:
    ~ITabChangedHandler() = default;
};

// A strip of tabs and the pages behind them, which it owns. One page is shown at a time.
class CTabbedControl : public CWindowImpl<CTabbedControl> {
public:
    static constexpr CWndClassInfo classInfo{.superclass = L"SysTabControl32"};

    explicit CTabbedControl(ITabChangedHandler& handler) : handler_(handler) {}

    // The first page is selected. False, and the page has ended, when there can be no tab.
    bool AddPage(const std::wstring& label, WindowPtr<IApplicationView> page, bool select = false);
    void SelectPage(int index);  // tells nobody
    int GetPageCount() const { return static_cast<int>(pages_.size()); }
    IApplicationView* GetPage(int index) const;  // null outside the pages
    IApplicationView* GetCurrentPage() const { return GetPage(current_); }
    RECT GetPageRect() const;  // where the pages stand

private:
    BOOL ProcessWindowMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam, LRESULT& result,
                              DWORD map) override;
    LRESULT OnCreate(UINT message, WPARAM wParam, LPARAM lParam, BOOL&);
    LRESULT OnPlaced(UINT message, WPARAM wParam, LPARAM lParam, BOOL& handled);
    LRESULT OnTabChosen(int id, NMHDR* header, BOOL& handled);
    void PlacePage();

    ITabChangedHandler& handler_;
    GdiObjectPtr font_;
    std::vector<WindowPtr<IApplicationView>> pages_;
    int current_ = -1;
};
