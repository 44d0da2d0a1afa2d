#pragma once

#include <memory>
#include <string>

#include "platform/window/Window.h"

// A registered class. Its windows keep it when it is unregistered.
struct WindowClass {
    std::wstring name;
    WNDCLASSEXW description;  // without the caller's texts
};

// The module's own class of that name in any case, else the system's; null when there is none.
std::shared_ptr<const WindowClass> FindWindowClass(HINSTANCE instance, LPCWSTR name);
