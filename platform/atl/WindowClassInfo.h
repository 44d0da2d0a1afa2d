#pragma once

#include <string>

#include "platform/window/Window.h"

// How an object's window class is called and what it extends.
struct CWndClassInfo {
    LPCWSTR name = nullptr;        // none: a name of its own is made
    LPCWSTR superclass = nullptr;  // one of the system's classes, whose procedure gets what the object leaves
    UINT style = CS_DBLCLKS;
    WNDPROC procedure = &DefWindowProcW;  // of a class without superclass
};

// A window class of this module, registered for as long as this object lives.
class RegisteredWindowClass {
public:
    RegisteredWindowClass(const CWndClassInfo& info, const void* owner);
    ~RegisteredWindowClass();
    RegisteredWindowClass(const RegisteredWindowClass&) = delete;
    RegisteredWindowClass& operator=(const RegisteredWindowClass&) = delete;

    LPCWSTR Name() const { return name_.c_str(); }
    HINSTANCE Instance() const { return instance_; }

private:
    std::wstring name_;
    HINSTANCE instance_;
};
