#pragma once

#include <functional>
#include <vector>

#include "platform/window/WindowRecord.h"

// How a message reaches a window's code. For the files of this folder only.

// The border around every message of a window, on its own thread: an exception ends here.
LRESULT CallWindow(HWND window, UINT message, WPARAM wParam, LPARAM lParam);

// Runs `work` on the window's thread; the caller waits and serves calls meanwhile. False for a dead window.
bool RunOnThreadOf(HWND window, const std::function<void()>& work);

// --- in Subclass.cpp ---

// The window's subclasses and then its procedure, without that border.
LRESULT CallProcedures(HWND window, UINT message, WPARAM wParam, LPARAM lParam);

// What SubclassNextWindow has left for the window that is being created; empty or one.
std::vector<Subclass> TakeSubclassOfNextWindow();
