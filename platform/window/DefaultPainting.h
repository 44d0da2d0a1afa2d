#pragma once

#include <optional>

#include "platform/window/Gdi.h"

// What DefWindowProcW does with the messages about painting; nothing for any other message. For the files of
// this folder only.
std::optional<LRESULT> DefaultPainting(HWND window, UINT message, WPARAM wParam, LPARAM lParam);

// The line that shows a window's frame, around the client area and the scroll bars; none without a frame.
void DrawFrameLine(HWND window, COLORREF color);
