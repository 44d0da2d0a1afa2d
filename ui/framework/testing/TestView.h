#pragma once

#include <map>
#include <string>

#include "platform/atl/WindowImpl.h"
#include "ui/framework/IApplicationView.h"

// A view for tests of single controls: a window that hands their notifications back, and notes what the
// controls tell it.
class TestView final : public CWindowImpl<TestView>, public IApplicationView {
public:
    static constexpr CWndClassInfo classInfo{.superclass = L"#32770"};

    TestView() { Create(nullptr, {0, 0, 640, 480}, L"View", WS_VISIBLE); }
    ~TestView() override { DestroyWindow(); }

    std::map<HWND, std::wstring> toolTips;
    int stateChanges = 0;
    LONG id = 1;
    LONG state = ViewState::Normal;

    LONG GetViewId() override { return id; }
    HWND GetWindowHandle() override { return m_hWnd; }
    void AddToolTip(HWND window, const std::wstring& text) override { toolTips[window] = text; }
    void RemoveToolTip(HWND window) override { toolTips.erase(window); }
    void UpdateViewState(ULONG) override { ++stateChanges; }

    void SetController(IUIController*) override {}
    bool IsActive() override { return true; }
    void OnActivate() override {}
    void OnDeactivate() override {}
    void OnUpdateUI(LONG, const std::wstring&) override {}
    std::wstring GetControlList() override { return {}; }
    void UpdateFromControlData(const std::wstring&) override {}
    void RefreshControls() override {}
    LONG GetViewState() override { return state; }
    bool GetScrollOffset(POINT*) override { return false; }
    void SetScrollOffset(POINT) override {}
    void PropagateHostWindow() override {}
    void End() override { DestroyWindow(); }  // it belongs to its test

private:
    BOOL ProcessWindowMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam, LRESULT& result,
                              DWORD) override {
        return ReflectNotification(window, message, wParam, lParam, result);
    }
};
