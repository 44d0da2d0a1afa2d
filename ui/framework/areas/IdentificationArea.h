#pragma once

#include "platform/atl/DialogImpl.h"
#include "platform/atl/OwnedHandles.h"
#include "platform/atl/Static.h"
#include "ui/framework/IIdentificationArea.h"
#include "ui/framework/ToolTips.h"
#include "ui/framework/controls/BoldFont.h"

class CIdentificationArea final : public CDialogImpl<CIdentificationArea>, public IIdentificationArea {
public:
    static constexpr int IDD = 107;

    HWND Create(HWND parent);
    int GetHeight() const { return height_; }  // that it needs, whatever it has; 0 before Create

    // For a window in the area.
    void AddToolTip(HWND window, const std::wstring& text) { toolTips_.Add(window, text); }
    void RemoveToolTip(HWND window) { toolTips_.Remove(window); }

    // IIdentificationArea
    void SetLine1(const std::wstring& text) override;
    void SetLine2(const std::wstring& text) override;
    void SetLine3(const std::wstring& text) override;
    void SetDeviceImage(HBITMAP bitmap) override;
    void SetDeviceImageFromResource(int resourceId) override;
    void SetDeviceImageFromFile(const std::wstring& path) override;
    void SetLogo(HBITMAP bitmap) override;
    void SetLogoFromResource(int resourceId) override;
    void SetLogoFromFile(const std::wstring& path) override;
    void OnUpdateUI(LONG, const std::wstring&) override {}

private:
    struct Picture {
        CStatic control;
        GdiObjectPtr bitmap;
        SIZE size = {};
    };

    BOOL ProcessWindowMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam, LRESULT& result,
                              DWORD map) override;
    LRESULT OnSize(UINT message, WPARAM wParam, LPARAM lParam, BOOL& handled);
    LRESULT OnEraseBackground(UINT message, WPARAM wParam, LPARAM lParam, BOOL& handled);
    LRESULT OnColorOfText(UINT message, WPARAM wParam, LPARAM lParam, BOOL& handled);

    void Show(Picture& picture, HBITMAP bitmap);
    void Arrange();

    int height_ = 0;
    const GdiObjectPtr titleFont_ = MakeBoldFont();
    Picture deviceImage_;
    Picture logo_;
    CToolTips toolTips_;
};
