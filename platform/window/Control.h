#pragma once

#include <memory>

#include "platform/window/Window.h"

// The base of the system's own window classes: one object for each window, made at its first message. It
// stays whole until its last handler has returned, also when that handler has destroyed the window.
class Control {
public:
    explicit Control(HWND window) : window_(window) {}
    virtual ~Control() = default;
    Control(const Control&) = delete;
    Control& operator=(const Control&) = delete;

    // Handles what the control knows and leaves the rest to this one.
    virtual LRESULT OnMessage(UINT message, WPARAM wParam, LPARAM lParam) {
        return DefWindowProcW(window_, message, wParam, lParam);
    }

protected:
    // WM_COMMAND and WM_NOTIFY to the parent, from this control.
    LRESULT NotifyCommand(WORD code) const;
    LRESULT Notify(NMHDR& header, UINT code) const;

    const HWND window_;
};

// Null for a window without such an object.
std::shared_ptr<Control> ControlOf(HWND window);
void SetControl(HWND window, std::shared_ptr<Control> control);

// The window procedure of a class whose windows are `T` objects, for the table in SystemClasses.cpp.
template <class T>
LRESULT ControlProcedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    std::shared_ptr<Control> control = ControlOf(window);
    if (!control) {
        control = std::make_shared<T>(window);
        SetControl(window, control);
    }
    return control->OnMessage(message, wParam, lParam);
}
