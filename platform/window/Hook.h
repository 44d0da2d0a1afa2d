#pragma once

#include "platform/window/Window.h"

// Hooks on the messages that a thread takes from its queue: the newest sees a message first and hands it on
// with CallNextHookEx. A hook may change the message, and remove itself or others while it runs.

using HHOOK = struct HookHandle*;
using HOOKPROC = LRESULT (*)(int code, WPARAM wParam, LPARAM lParam);

inline constexpr int WH_GETMESSAGE = 3;  // wParam PM_REMOVE, lParam the MSG
inline constexpr int HC_ACTION = 0;

// For the calling thread only.
HHOOK SetWindowsHookExW(int kind, HOOKPROC procedure, HINSTANCE instance, DWORD threadId);
BOOL UnhookWindowsHookEx(HHOOK hook);
LRESULT CallNextHookEx(HHOOK hook, int code, WPARAM wParam, LPARAM lParam);
