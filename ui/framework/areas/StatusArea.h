#pragma once

#include "platform/atl/MultiPaneStatusBar.h"
#include "platform/atl/WindowImpl.h"
#include "ui/framework/IStatusArea.h"
#include "ui/framework/ITextResource.h"

class CStatusArea final : public IStatusArea, private CMessageMap {
public:
    HWND Create(HWND parent);
    void SetTextProvider(ITextResource* texts) { texts_ = texts; }  // without one there are only icons
    int GetHeight() const { return height_; }  // that it needs, whatever it has; 0 before Create
    void Move(int x, int y, int width, int height, bool repaint) {
        bar_.MoveWindow(x, y, width, height, repaint);
    }

    // As the DTM names them in its information.
    void ShowState(const std::wstring& state);
    void ShowDataSetState(const std::wstring& state);

    // IStatusArea
    void SetMessageText(const std::wstring& text) override;
    std::wstring GetMessageText() override { return message_; }
    void SetConnectionState(LONG state) override;
    void SetDataSetState(LONG state) override;
    void SetLockState(LONG state) override;
    void SetDiagnosisState(LONG state) override;
    void SetCommunicating(bool communicating) override;
    void SetModifiedInDevice(bool modified) override;
    void SetDirectMode(bool direct) override;
    // The DTM's information; what it does not tell stays.
    void OnUpdateUI(LONG kind, const std::wstring& payload) override;

private:
    BOOL ProcessWindowMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam, LRESULT& result,
                              DWORD map) override;
    LRESULT OnTimer(UINT message, WPARAM id, LPARAM lParam, BOOL& handled);

    // An icon alone for the text -1, nothing for the icon 0.
    void ShowText(int pane, int icon, LONG textId);
    void ShowTip(int pane, int icon, LONG textId);
    std::wstring GetText(LONG id) const;

    ITextResource* texts_ = nullptr;
    CMultiPaneStatusBarCtrl bar_;
    CContainedWindow subclass_{this, 1};
    int height_ = 0;
    std::wstring message_;
};
