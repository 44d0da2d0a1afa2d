#pragma once

#include "platform/window/Menu.h"
#include "ui/framework/INavigationArea.h"
#include "ui/framework/ITextResource.h"

// The menu that the right mouse button opens on the navigation tree.
class CPopupHandler {
public:
    CPopupHandler() : menu_(CreatePopupMenu()) {}
    virtual ~CPopupHandler() { DestroyMenu(menu_); }
    CPopupHandler(const CPopupHandler&) = delete;
    CPopupHandler& operator=(const CPopupHandler&) = delete;

    virtual void OnCommand(WORD command) = 0;

    // What is chosen comes to `tree` as WM_COMMAND. The handler may have gone when this returns.
    void Show(POINT screen, HWND tree) const;

protected:
    void AddItem(WORD command, const std::wstring& text);

private:
    const HMENU menu_;
};

// Folds the whole tree up, and opens it.
class CDefaultPopupHandler final : public CPopupHandler {
public:
    CDefaultPopupHandler(INavigationArea& area, ITextResource& texts);

    void OnCommand(WORD command) override;

private:
    INavigationArea& area_;
};
