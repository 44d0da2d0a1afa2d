#pragma once

#include <string>

#include "platform/window/Window.h"

class IUIController;

// Where the user works on the shown page, to go on there when the page has been built anew: how far it is
// scrolled, and which field has the focus. The field is known by its label, since others may have come before
// it: what is typed goes there or nowhere.
class CPagePlace {
public:
    explicit CPagePlace(IUIController& controller);
    void Restore(IUIController& controller) const;

private:
    LONG viewId_;
    POINT scroll_{};
    HWND focus_;
    std::wstring label_;  // empty when the focus is not on the page
    DWORD selectionStart_ = 0;
    DWORD selectionEnd_ = 0;
};
