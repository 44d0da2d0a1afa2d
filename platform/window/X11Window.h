#pragma once

#include <array>
#include <string>

#include "platform/window/Window.h"

// The X11 window of one top-level window. For the files of this folder only.
class X11Window {
public:
    X11Window(struct _XDisplay* display, HWND window);
    ~X11Window();
    X11Window(const X11Window&) = delete;
    X11Window& operator=(const X11Window&) = delete;

    unsigned long Id() const { return id_; }
    HWND Handle() const { return window_; }
    // Lists, menus and tips: the window manager leaves them alone, and they never have the keyboard.
    bool IsPopup() const { return popup_; }

    // Takes over place, text and visibility of the window; `owner` is the X11 window that it stands over, or
    // 0.
    void Update(unsigned long owner);
    // Moves the window to where people or the window manager have put it.
    void TakeOverPlace();
    POINT OnScreen(int x, int y) const { return {place_.left + x, place_.top + y}; }

    void PictureChanged(const RECT& area);
    void ShowPicture();

private:
    void TellManager(unsigned long owner);
    void TellTitle();
    void TellIcons();

    struct _XDisplay* const display_;
    const HWND window_;
    const bool popup_;
    unsigned long id_ = 0;
    bool shown_ = false;
    RECT place_;
    std::wstring title_;
    std::array<HICON, 2> icons_{};  // ICON_SMALL, ICON_BIG
    RECT changed_;                  // of the picture, since it was shown last
};
