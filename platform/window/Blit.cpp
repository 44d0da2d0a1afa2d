/*
 * Copies pictures between device contexts, with scaling, a left-out colour or an overall opacity.
 * BitBlt goes through StretchBlt to AlphaBlend, and that and TransparentBlt share the same path:
 * Cut takes a copy of the source area, and Draw scales it into the target rectangle.
 */
#include <algorithm>

#include "platform/window/DeviceContext.h"
#include "platform/window/Rect.h"

namespace {

// A part of a context's picture, in the context's coordinates.
struct Source {
    HDC dc;
    int x;
    int y;
    int width;
    int height;
};

// A copy, so that a context can be copied onto itself. Null when nothing is there.
std::shared_ptr<Surface> Cut(const Source& source) {
    const auto context = FindContext(source.dc);
    const auto picture = context ? context->PictureToRead() : nullptr;
    if (!picture) return nullptr;
    return picture->Cut(
        context->ToPicture({source.x, source.y, source.x + source.width, source.y + source.height}));
}

BOOL Draw(HDC dc, const RECT& place, const Surface* picture, double opacity) {
    const auto context = FindContext(dc);
    // The drawing context is asked for only when there is something to draw and a place to put it;
    // each other case ends in FALSE.
    const CairoContext cairo = context && picture && !IsRectEmpty(&place) ? context->Cairo() : nullptr;
    if (!cairo) return FALSE;
    const bool smooth = context->state.stretchMode == HALFTONE;
    DrawSurface(cairo.get(), place, *picture, smooth ? CAIRO_FILTER_GOOD : CAIRO_FILTER_NEAREST, opacity);
    return TRUE;
}

void LeaveOut(Surface& picture, COLORREF color) {
    // Only pixels that match exactly become zero; near shades stay.
    const std::uint32_t pixel = PixelOf(color);
    for (int y = 0; y < picture.Height(); ++y) {
        std::replace(picture.Row(y), picture.Row(y) + picture.Width(), pixel, std::uint32_t{0});
    }
}

}  // namespace

BOOL BitBlt(HDC target, int x, int y, int width, int height, HDC source, int sourceX, int sourceY,
            DWORD operation) {
    return StretchBlt(target, x, y, width, height, source, sourceX, sourceY, width, height, operation);
}

BOOL StretchBlt(HDC target, int x, int y, int width, int height, HDC source, int sourceX, int sourceY,
                int sourceWidth, int sourceHeight, DWORD operation) {
    if (operation != SRCCOPY) return FALSE;
    return AlphaBlend(target, x, y, width, height, source, sourceX, sourceY, sourceWidth, sourceHeight, {});
}

BOOL TransparentBlt(HDC target, int x, int y, int width, int height, HDC source, int sourceX, int sourceY,
                    int sourceWidth, int sourceHeight, UINT transparentColor) {
    const auto picture = Cut({source, sourceX, sourceY, sourceWidth, sourceHeight});
    if (!picture) return FALSE;
    // Done on the copy, so the source keeps its pixels, and before Draw scales it, since smoothing
    // would mix the colour into its neighbours and they would no longer match.
    LeaveOut(*picture, transparentColor);
    return Draw(target, {x, y, x + width, y + height}, picture.get(), 1);
}

BOOL AlphaBlend(HDC target, int x, int y, int width, int height, HDC source, int sourceX, int sourceY,
                int sourceWidth, int sourceHeight, BLENDFUNCTION blend) {
    const auto picture = Cut({source, sourceX, sourceY, sourceWidth, sourceHeight});
    // A constant alpha of 255 gives opacity 1, and 51 gives 0.2. Cut may return null here, which
    // Draw answers with FALSE.
    return Draw(target, {x, y, x + width, y + height}, picture.get(), blend.SourceConstantAlpha / 255.0);
}
