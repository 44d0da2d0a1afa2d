#pragma once

#include "platform/window/Control.h"

// The tool tip that a control has for the parts of itself. The control hands it its mouse messages.
class HoverTip {
public:
    explicit HoverTip(HWND control) : control_(control) {}

    // `part` is what is under the mouse; another one begins anew. The control is asked for the text with
    // TTN_GETDISPINFOW.
    void OnMouse(UINT message, WPARAM wParam, LPARAM lParam, int part);
    int Part() const { return part_; }

private:
    const HWND control_;
    HWND tip_ = nullptr;  // made with the first message; it ends with the control's window
    int part_ = -1;
};
