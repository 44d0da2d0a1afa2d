#pragma once

#include <span>

#include "platform/window/Window.h"

// The system's own window classes, which every module can use and superclass.
struct SystemClass {
    LPCWSTR name;
    WNDPROC procedure;
    UINT style;
    bool holdsText = false;  // the mouse is a text cursor over it
};

std::span<const SystemClass> SystemClasses();
