#include "platform/atl/WindowClassInfo.h"

#include "platform/system/Module.h"
#include "platform/system/Number.h"

RegisteredWindowClass::RegisteredWindowClass(const CWndClassInfo& info, const void* owner)
    : name_(info.name ? info.name : L"Window " + std::to_wstring(reinterpret_cast<std::uintptr_t>(owner))),
      instance_(ModuleOfAddress(owner)) {
    WNDCLASSEXW description;
    if (info.superclass) {
        if (!GetClassInfoExW(instance_, info.superclass, &description))
            return;  // creating a window then fails
        description.style &= ~CS_GLOBALCLASS;
    } else {
        description.lpfnWndProc = info.procedure;
        description.style = info.style;
    }
    description.hInstance = instance_;
    description.lpszClassName = name_.c_str();
    RegisterClassExW(&description);
}

RegisteredWindowClass::~RegisteredWindowClass() {
    UnregisterClassW(name_.c_str(), instance_);
}
