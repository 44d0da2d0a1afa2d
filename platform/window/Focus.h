#pragma once

#include "platform/window/Input.h"

// A window is about to be hidden, disabled or destroyed: the focus and the capture leave it first. While this
// object lives, neither can come back. For the files of this folder.
class LeavingWindow {
public:
    explicit LeavingWindow(HWND window);
    ~LeavingWindow();
    LeavingWindow(const LeavingWindow&) = delete;
    LeavingWindow& operator=(const LeavingWindow&) = delete;

private:
    const HWND window_;
};
