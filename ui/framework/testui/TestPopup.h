#pragma once

#include "platform/atl/DialogImpl.h"
#include "ui/framework/IPopup.h"

// A dialog that a view shows in the place of a control.
class CTestPopup final : public CDialogImpl<CTestPopup>, public IPopup {
public:
    static constexpr int IDD = 301;

    HWND GetWindowHandle() override { return m_hWnd; }
    bool IsVisible() override { return IsWindowVisible(); }
    void Open() override {}
    void Close() override { ShowWindow(SW_HIDE); }
    void OnUpdateUI(LONG, const std::wstring&) override {}
    void SetView(IApplicationView*) override {}
    void SetHostWindow(HWND) override {}
    // Its window may have gone with the frame's before.
    void End() override {
        hasEnded_ = true;
        if (IsWindow()) {
            DestroyWindow();
        } else {
            delete this;
        }
    }

private:
    BOOL ProcessWindowMessage(HWND, UINT, WPARAM, LPARAM, LRESULT&, DWORD) override { return FALSE; }
    void OnFinalMessage(HWND) override {
        if (hasEnded_) delete this;
    }

    bool hasEnded_ = false;
};
