#pragma once

#include "platform/window/Window.h"

// Tab and Shift+Tab round the panes of a user interface, and the keys of a dialog in each of them, without
// the host seeing these. One hook serves all controls of a module, on the thread that owns the windows.
class KeyboardHook {
public:
    enum Pane : int { Navigation, View, Actions, Identification = 4, paneCount = 6 };  // others are free

    // `owner` stands for one control; the window takes the place of the one before. False when there is no
    // such pane, or can be no hook.
    static bool RegisterWindow(const void* owner, int pane, HWND window);
    // With the last pane of the last owner goes the hook.
    static void UnregisterWindow(const void* owner, int pane);
};
