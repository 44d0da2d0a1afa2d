#pragma once

#include "platform/window/Arrow.h"

// How the controls look: the colours and marks that several of them share. What a rectangle encloses is
// drawn wholly inside it.

// The system's colours (GetSysColor) come first; these are what they lack.
inline constexpr COLORREF frameColor = RGB(122, 122, 122);       // around fields and boxes
inline constexpr COLORREF quietFrameColor = RGB(200, 200, 200);  // around groups and what cannot be used
inline constexpr COLORREF faceColor = RGB(253, 253, 253);        // of buttons
inline constexpr COLORREF pressedColor = RGB(204, 228, 247);     // of a face that is held down or is on

// What a control's look depends on.
struct ControlState {
    bool enabled = true;
    bool focused = false;
    bool pressed = false;
};
// Enabled and focused as the window is now.
ControlState StateOf(HWND window);

COLORREF TextColor(const ControlState& state);
COLORREF FrameColor(const ControlState& state);  // a focused control is framed in the highlight colour

void FillWith(HDC dc, const RECT& rect, COLORREF color);
void FrameWith(HDC dc, const RECT& rect, COLORREF color);  // one pixel wide, inside

// The face of a button, with rounded corners; a default button's frame is strong.
void DrawButtonFace(HDC dc, const RECT& rect, const ControlState& state, bool isDefault = false);
// The button at the right end of a field that opens something: its arrow, on a face while it is pressed.
void DrawDropDownButton(HDC dc, const RECT& rect, const ControlState& state);

inline constexpr int checkBoxSize = 13;
// In the upper left corner of the rectangle.
void DrawCheckBox(HDC dc, const RECT& rect, bool checked, const ControlState& state);
