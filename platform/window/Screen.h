#pragma once

#include "platform/window/Window.h"

// Where top-level windows are shown to people. Without a screen everything works the same in memory. Called
// on the window's thread; input comes back through InjectKey and InjectMouse.
class Screen {
public:
    // The window was shown, hidden, moved, sized, raised or renamed; it looks up what it needs.
    virtual void WindowChanged(HWND topLevel) = 0;
    virtual void WindowDestroyed(HWND topLevel) = 0;
    virtual void FocusChanged(HWND topLevel) = 0;  // the layer has given the focus to a window in it
    virtual void CursorChanged(HCURSOR cursor) = 0;
    // Something was drawn in this part of the window, from the corner of its frame. It is shown when the
    // thread has no other message left, or earlier with ShowPictures.
    virtual void PictureChanged(HWND topLevel, const RECT& area) = 0;
    virtual void ShowPictures() = 0;
    virtual bool IsSeen() = 0;  // whether there are people who could answer

protected:
    ~Screen() = default;
};

// Set before the first window exists; null for none. Whoever sets it keeps it alive.
void SetScreen(Screen* screen);
// Never null: without a screen one that does nothing.
Screen& TheScreen();
