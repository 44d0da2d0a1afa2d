#pragma once

#include "platform/window/Window.h"

// Subclasses: procedures that see a window's messages before its class does, the newest first. Each one
// decides whether a message goes on, by calling DefSubclassProc.

using SUBCLASSPROC = LRESULT (*)(HWND window, UINT message, WPARAM wParam, LPARAM lParam, std::uintptr_t id,
                                 std::uintptr_t reference);

// Procedure and id name the subclass; setting it again changes the reference only.
BOOL SetWindowSubclass(HWND window, SUBCLASSPROC procedure, std::uintptr_t id, std::uintptr_t reference);
BOOL RemoveWindowSubclass(HWND window, SUBCLASSPROC procedure, std::uintptr_t id);
// Hands the message on to the next older subclass, after the last one to the class's procedure.
LRESULT DefSubclassProc(HWND window, UINT message, WPARAM wParam, LPARAM lParam);

// Gives the next window that the thread creates this subclass from its first message on. When the creation
// fails before that, or was for no window, the subclass is forgotten with this object.
class SubclassNextWindow {
public:
    SubclassNextWindow(SUBCLASSPROC procedure, std::uintptr_t id, std::uintptr_t reference);
    ~SubclassNextWindow();
    SubclassNextWindow(const SubclassNextWindow&) = delete;
    SubclassNextWindow& operator=(const SubclassNextWindow&) = delete;
};
