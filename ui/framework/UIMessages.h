#pragma once

#include "platform/window/Message.h"

// The framework's private window messages.

// To the control's window: notifications of the DTM wait.
inline constexpr UINT WM_DELIVER_NOTIFICATION = 0x901F;
// To the control's window: ask the DTM to print.
inline constexpr UINT WM_PRINT_REQUEST = 0x9020;
// To the parent of a window that the keyboard has given the focus; wParam is that window.
inline constexpr UINT WM_SCROLL_INTO_VIEW = 0xA710;
