#include "platform/window/Theme.h"

#include "platform/window/DeviceContext.h"
#include "platform/window/Input.h"

namespace {

void DrawCheckMark(HDC dc, const RECT& box, COLORREF color) {
    const auto context = FindContext(dc);
    const CairoContext cairo = context ? context->Cairo() : nullptr;
    if (!cairo) return;
    const double x = (box.left + box.right) / 2.0;
    const double y = (box.top + box.bottom) / 2.0;
    SetColor(cairo.get(), color);
    cairo_set_line_width(cairo.get(), 2);
    cairo_move_to(cairo.get(), x - 3.5, y + 0.2);
    cairo_line_to(cairo.get(), x - 1, y + 2.7);
    cairo_line_to(cairo.get(), x + 3.7, y - 2.8);
    cairo_stroke(cairo.get());
}

}  // namespace

ControlState StateOf(HWND window) {
    return {.enabled = IsWindowEnabled(window) != FALSE, .focused = GetFocus() == window};
}

COLORREF TextColor(const ControlState& state) {
    return GetSysColor(state.enabled ? COLOR_WINDOWTEXT : COLOR_GRAYTEXT);
}

COLORREF FrameColor(const ControlState& state) {
    if (!state.enabled) return quietFrameColor;
    return state.focused || state.pressed ? GetSysColor(COLOR_HIGHLIGHT) : frameColor;
}

void FillWith(HDC dc, const RECT& rect, COLORREF color) {
    if (const auto context = FindContext(dc)) context->Fill(rect, color);
}

void FrameWith(HDC dc, const RECT& rect, COLORREF color) {
    if (const auto context = FindContext(dc)) context->Frame(rect, color);
}

void DrawButtonFace(HDC dc, const RECT& rect, const ControlState& state, bool isDefault) {
    constexpr double radius = 2.5;
    constexpr double quarter = 1.5707963267948966;
    const auto context = FindContext(dc);
    const CairoContext cairo = context ? context->Cairo() : nullptr;
    if (!cairo) return;
    const double line = isDefault && state.enabled ? 2 : 1;
    const double left = rect.left + line / 2 + radius;
    const double top = rect.top + line / 2 + radius;
    const double right = rect.right - line / 2 - radius;
    const double bottom = rect.bottom - line / 2 - radius;
    cairo_new_path(cairo.get());
    cairo_arc(cairo.get(), right, top, radius, -quarter, 0);
    cairo_arc(cairo.get(), right, bottom, radius, 0, quarter);
    cairo_arc(cairo.get(), left, bottom, radius, quarter, 2 * quarter);
    cairo_arc(cairo.get(), left, top, radius, 2 * quarter, 3 * quarter);
    cairo_close_path(cairo.get());
    const COLORREF face = state.pressed ? pressedColor : faceColor;
    SetColor(cairo.get(), state.enabled ? face : GetSysColor(COLOR_BTNFACE));
    cairo_fill_preserve(cairo.get());
    const bool strong = isDefault && state.enabled;
    SetColor(cairo.get(), strong ? GetSysColor(COLOR_HIGHLIGHT) : FrameColor(state));
    cairo_set_line_width(cairo.get(), line);
    cairo_stroke(cairo.get());
}

void DrawDropDownButton(HDC dc, const RECT& rect, const ControlState& state) {
    if (state.pressed) FillWith(dc, rect, pressedColor);
    DrawArrow(dc, rect, Arrow::Down, TextColor(state));
}

void DrawCheckBox(HDC dc, const RECT& rect, bool checked, const ControlState& state) {
    const RECT box{rect.left, rect.top, rect.left + checkBoxSize, rect.top + checkBoxSize};
    const COLORREF back = state.pressed ? pressedColor : GetSysColor(COLOR_WINDOW);
    FillWith(dc, box, state.enabled ? back : GetSysColor(COLOR_BTNFACE));
    FrameWith(dc, box, FrameColor(state));
    if (checked) DrawCheckMark(dc, box, TextColor(state));
}
