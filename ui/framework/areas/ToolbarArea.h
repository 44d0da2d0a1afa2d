/*
 * Declares a toolbar that is at once a window of the system's toolbar class and the interface
 * through which others add, remove and enable buttons. Its owner calls Create first, places it
 * with the height it asks for, and sets the controller that gets the clicks and the source of the
 * text for disabled buttons. Both are plain pointers that the area does not own, so they must
 * outlive their use here or be set to null.
 */
#pragma once

#include <map>

#include "platform/atl/OwnedHandles.h"
#include "platform/atl/WindowImpl.h"
#include "platform/window/ToolbarMessages.h"
#include "ui/framework/ITextResource.h"
#include "ui/framework/IToolbarArea.h"

class IUIController;

// Its clicks reach it through the control's window, which reflects them and hands it the requests for tips.
class CToolbarArea final : public CWindowImpl<CToolbarArea>, public IToolbarArea {
public:
    static constexpr CWndClassInfo classInfo{.superclass = L"ToolbarWindow32"};

    HWND Create(HWND parent);
    // With null, clicks are dropped without an event.
    void SetController(IUIController* controller) { controller_ = controller; }
    // With null, a disabled button gets an empty tip.
    void SetTextProvider(ITextResource* texts) { texts_ = texts; }
    int GetHeight() const { return height_; }  // that it needs, whatever it has; 0 before Create

    // IToolbarArea
    HWND GetWindowHandle() override { return m_hWnd; }
    // Adds no button when the picture cannot be added, and does not report it. The same goes for
    // the two below.
    void AddButtonIcon(LONG commandId, HICON icon, LONG kind, const std::wstring& text) override;
    void AddButtonResourceBitmap(LONG commandId, int resourceId, LONG kind,
                                 const std::wstring& text) override;
    void AddButtonFileBitmap(LONG commandId, const std::wstring& path, LONG kind,
                             const std::wstring& text) override;
    void AddSeparator() override;
    void RemoveButton(LONG commandId) override;
    void EnableButton(LONG commandId, bool enable) override;
    // False for an unknown command. The text in the request points into this object and holds
    // until the next tip is asked for.
    bool GetButtonToolTip(LONG commandId, NMTTDISPINFOW* request) override;
    void OnUpdateUI(LONG, const std::wstring&) override {}

private:
    BOOL ProcessWindowMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam, LRESULT& result,
                              DWORD map) override;
    LRESULT OnSize(UINT message, WPARAM wParam, LPARAM lParam, BOOL& handled);
    LRESULT OnClick(WORD code, WORD id, HWND control, BOOL& handled);

    void AddBitmap(LONG commandId, HBITMAP bitmap, LONG kind, const std::wstring& text);
    void AddButton(LONG commandId, int image, LONG kind, const std::wstring& text);

    IUIController* controller_ = nullptr;
    ITextResource* texts_ = nullptr;
    int height_ = 0;
    // The toolbar uses this list without owning it, so it must be kept as long as the buttons are
    // drawn.
    ImageListPtr images_;
    std::map<LONG, std::wstring> tips_;  // by command
    std::wstring shownTip_;              // stays while it is shown
};
