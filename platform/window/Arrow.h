#pragma once

#include "platform/window/Gdi.h"

// The small arrows of scroll bars, lists and menus.
enum class Arrow { Left, Right, Up, Down };

// In the middle of the rectangle.
void DrawArrow(HDC dc, const RECT& rect, Arrow arrow, COLORREF color);
