#pragma once

#include "platform/atl/WindowImpl.h"
#include "ui/framework/IApplicationView.h"
#include "ui/framework/IUIController.h"

inline constexpr int emptyViewDialog =
    106;  // the template of views that put their content together themselves

// What all views are: a dialog of the module that belongs to a controller. Its object ends with the last
// message of its window, so make it with MakeWindowPtr, and keep it in the WindowPtr until the controller
// takes it.
class CViewDialog : public CWindowImplRoot<>, public IApplicationView {
public:
    // In the controller's host window, hidden. Null when the dialog, or another module's control in it,
    // cannot be created.
    HWND CreateView(HWND parent, LPARAM parameter = 0);
    void SetViewId(LONG id) { viewId_ = id; }

    LONG GetViewId() override { return viewId_; }
    HWND GetWindowHandle() override { return m_hWnd; }
    void SetController(IUIController* controller) override { controller_ = controller; }
    bool IsActive() override { return isActive_; }
    void End() override;

protected:
    explicit CViewDialog(int dialogId) : dialogId_(dialogId) {}
    ~CViewDialog() override = default;

    // For what the derived class leaves: hands notifications back to the controls that sent them, and
    // requests for help on to the edit model.
    BOOL ProcessWindowMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam, LRESULT& result,
                              DWORD map) override;

    std::wstring Translate(const std::wstring& key) const;

    IUIController* controller_ = nullptr;
    bool isActive_ = false;

private:
    LRESULT OnHelp(UINT message, WPARAM, LPARAM help, BOOL& handled);
    void OnFinalMessage(HWND) final;

    const int dialogId_;
    LONG viewId_ = 0;
    bool hasWindow_ = false;  // until the last of its messages has returned
    bool hasEnded_ = false;
};
