#pragma once

#include <memory>
#include <vector>

#include "platform/atl/DialogImpl.h"
#include "platform/atl/OwnedHandles.h"
#include "ui/framework/IActionArea.h"
#include "ui/framework/controls/AtlButtonBase.h"

class IUIController;

class CActionArea final : public CDialogImpl<CActionArea>, public IActionArea {
public:
    static constexpr int IDD = 105;

    HWND Create(HWND parent);
    void SetController(IUIController* controller) { controller_ = controller; }
    int GetHeight() const { return height_; }  // that it needs, whatever it has; 0 before Create

    // IActionArea
    HWND GetWindowHandle() override { return m_hWnd; }
    bool AddAction(LONG actionId, const std::wstring& text, bool leftAligned) override;
    bool AddActionAt(LONG actionId, const std::wstring& text, bool leftAligned, const RECT& place) override;
    bool RemoveAction(LONG actionId) override;
    void RemoveAllActions() override;
    void EnableAction(LONG actionId, bool enable) override;
    void EnableAll(bool enable) override;
    bool SetActionText(const std::wstring& text, LONG actionId) override;
    bool SetLogoBitmap(const std::wstring& path) override;
    bool SetLogoText(const std::wstring& text, const LOGFONTW& font, COLORREF color) override;
    void OnUpdateUI(LONG, const std::wstring&) override {}

private:
    struct Action {
        LONG id;
        bool leftAligned;
        std::unique_ptr<CAtlButtonBase> button;
    };

    BOOL ProcessWindowMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam, LRESULT& result,
                              DWORD map) override;
    LRESULT OnSize(UINT message, WPARAM wParam, LPARAM lParam, BOOL& handled);
    LRESULT OnPaint(UINT message, WPARAM wParam, LPARAM lParam, BOOL& handled);
    LRESULT OnHelp(UINT message, WPARAM wParam, LPARAM lParam, BOOL& handled);
    LRESULT OnClick(WORD code, WORD id, HWND control, BOOL& handled);

    const Action* Find(LONG actionId) const;
    void Arrange();
    void ShowLogo();

    IUIController* controller_ = nullptr;
    int height_ = 0;
    std::vector<Action> actions_;

    // The logo is a bitmap, else a text.
    GdiObjectPtr logo_;
    COLORREF logoBackground_ = 0;  // its transparent colour
    std::wstring logoText_;
    GdiObjectPtr logoFont_;
    COLORREF logoColor_ = 0;
    SIZE logoSize_ = {};
};
