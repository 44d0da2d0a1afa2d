#pragma once

#include "platform/window/Window.h"

// Hands the mouse messages of a window's children to the window's tool-tip control, which never sees them by
// itself. One hook serves all controls of a module, on the thread that owns the windows.
class CToolTipManager {
public:
    static bool Install();    // one more user; false, and none more, when there can be no hook
    static void Uninstall();  // with the last user goes the hook, and every registration

    static bool Add(HWND window, HWND toolTip);  // false when the tool tip serves a window already
    static bool Remove(HWND toolTip);            // false when it serves none
};
