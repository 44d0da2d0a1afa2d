#pragma once

#include <memory>

#include "platform/window/Gdi.h"

// The base of the system's own window classes: one object for each window, made at its first message. It
// stays whole until its last handler has returned, also when that handler has destroyed the window.
class Control {
public:
    // Some classes begin with the font of dialogs.
    explicit Control(HWND window, HFONT font = nullptr) : window_(window), font_(font) {}
    virtual ~Control() = default;
    Control(const Control&) = delete;
    Control& operator=(const Control&) = delete;

    // Handles what the control knows and leaves the rest to this one, which keeps the font and has the
    // control painted.
    virtual LRESULT OnMessage(UINT message, WPARAM wParam, LPARAM lParam);

protected:
    // Draws the client area, for WM_PAINT and WM_PRINTCLIENT; the control's font is selected.
    virtual void Paint(HDC dc) {}

    // Who is asked for colours and told what happens.
    virtual HWND Listener() const { return GetParent(window_); }

    // Asks the parent with WM_CTLCOLOR..., which may set the context's text and background colours. Without
    // an answer the usual ones are set. The brush is for the background.
    HBRUSH AskColors(UINT message, HDC dc) const;

    // As they are now.
    DWORD Style() const;
    std::wstring Text() const;
    RECT ClientRect() const;
    // Of one line in the control's font; an empty text has its height, too.
    SIZE Measure(const std::wstring& text) const;

    void Repaint() const;  // all of it, soon

    // WM_COMMAND and WM_NOTIFY to the parent, from this control.
    LRESULT NotifyCommand(WORD code) const;
    LRESULT Notify(NMHDR& header, UINT code) const;

    const HWND window_;
    HFONT font_;  // as WM_SETFONT has told it; null is the system's

private:
    void PaintWithFont(HDC dc);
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
