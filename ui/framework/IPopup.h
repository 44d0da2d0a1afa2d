#pragma once

#include <string>

#include "platform/window/Window.h"
#include "ui/framework/WindowPtr.h"

class IApplicationView;

// A top-level dialog of a user interface, owned by the controller. A view may show it in the place of a
// control.
class IPopup {
public:
    virtual HWND GetWindowHandle() = 0;
    virtual bool IsVisible() = 0;
    virtual void Open() = 0;  // before its window is shown
    virtual void Close() = 0;
    virtual void OnUpdateUI(LONG kind, const std::wstring& payload) = 0;

    virtual void SetView(IApplicationView* view) = 0;  // that shows it
    virtual void SetHostWindow(HWND window) = 0;       // takes the view's place when that ends

    // Destroys the window, and the object with the last of its messages. For WindowPtr only.
    virtual void End() = 0;

protected:
    virtual ~IPopup() = default;
};
