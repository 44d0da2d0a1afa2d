/*
 * Draws lines, shapes, frames and focus rectangles into a device context and reads single pixels
 * back. Straight-edged rectangles go through the context's own Fill and Frame. Round corners,
 * polygons and polylines are traced as paths for cairo, where DrawShape fills with the selected
 * brush before it strokes with the selected pen. Cairo's whole coordinates lie between pixels,
 * which is why paths are moved by half a pixel or half a pen.
 */
#include <algorithm>
#include <span>

#include "platform/window/DeviceContext.h"
#include "platform/window/Rect.h"

namespace {

// Every other pixel of a line along an axis, `length` pixels from (x, y) to the right or down.
void DrawDots(DeviceContext& context, int x, int y, int length, bool across) {
    const COLORREF color = GetSysColor(COLOR_GRAYTEXT);
    // The dots of lines that meet are on the same grid.
    const int first = (x + y + context.state.origin.x + context.state.origin.y) & 1;
    // From x 3 and y 4 with the origin at 0, `first` is 1 and the dots are at x 4, 6, 8: places
    // where x and y add up to an even number. This holds for both directions.
    for (int i = first; i < length; i += 2) {
        const int dotX = across ? x + i : x;
        const int dotY = across ? y : y + i;
        context.Fill({dotX, dotY, dotX + 1, dotY + 1}, color);
    }
}

// Fills the path that `trace` makes with the selected brush and draws the selected pen along it. `trace` gets
// how far the pen's middle is from the shape's edge.
template <class Trace>
BOOL DrawShape(HDC dc, Trace trace) {
    const auto context = FindContext(dc);
    const CairoContext cairo = context ? context->Cairo() : nullptr;
    if (!cairo) return FALSE;
    const Pen& pen = context->Current<Pen>();
    const Brush& brush = context->Current<Brush>();
    const bool hasPen = pen.style != PS_NULL;
    // A stroke covers half its width on both sides of the path. Moving the path inwards by that
    // half, 0.5 for a pen of 1, keeps the line inside the shape.
    trace(cairo.get(), hasPen ? pen.width / 2.0 : 0);
    if (!brush.hollow) {
        SetColor(cairo.get(), brush.color);
        // A plain fill would drop the path, and the pen would have nothing to follow. The pen
        // comes second so that the brush does not cover its inner half.
        cairo_fill_preserve(cairo.get());
    }
    if (hasPen) {
        SetColor(cairo.get(), pen.color);
        cairo_set_line_width(cairo.get(), pen.width);
        cairo_set_line_join(cairo.get(), CAIRO_LINE_JOIN_ROUND);
        cairo_stroke(cairo.get());
    }
    return TRUE;
}

// A rectangle whose corners are quarters of an ellipse with these half axes.
void TraceRounded(cairo_t* cairo, double left, double top, double right, double bottom, double radiusX,
                  double radiusY) {
    constexpr double quarter = 1.5707963267948966;
    // Clockwise from the top right. Cairo's y axis points down, so angles grow clockwise too:
    // corner 0 runs from -90 degrees, the top, to 0, the right. Cairo joins the end of one arc to
    // the start of the next by a straight line, which makes the sides.
    const struct {
        double x, y;
    } centers[] = {{right - radiusX, top + radiusY},
                   {right - radiusX, bottom - radiusY},
                   {left + radiusX, bottom - radiusY},
                   {left + radiusX, top + radiusY}};
    cairo_new_path(cairo);
    for (int corner = 0; corner < 4; ++corner) {
        cairo_save(cairo);
        cairo_translate(cairo, centers[corner].x, centers[corner].y);
        cairo_scale(cairo, radiusX, radiusY);
        cairo_arc(cairo, 0, 0, 1, (corner - 1) * quarter, corner * quarter);
        // The path outlives the restore but the scale does not. Otherwise the pen would be
        // stretched with the ellipse.
        cairo_restore(cairo);
    }
    cairo_close_path(cairo);
}

}  // namespace

// Needs two points and a visible pen, else it draws nothing and returns FALSE.
BOOL Polyline(HDC dc, const POINT* points, int count) {
    const auto context = FindContext(dc);
    const Pen* pen = context ? &context->Current<Pen>() : nullptr;
    const CairoContext cairo = pen && count > 1 && pen->style != PS_NULL ? context->Cairo() : nullptr;
    if (!cairo) return FALSE;
    for (const POINT& point : std::span(points, static_cast<std::size_t>(count))) {
        // The middle of the pixel: a pen of 1 along y 3 then covers row 3 and not half of rows 2
        // and 3. The first call has no point to start from and just sets one.
        cairo_line_to(cairo.get(), point.x + 0.5, point.y + 0.5);
    }
    SetColor(cairo.get(), pen->color);
    cairo_set_line_width(cairo.get(), pen->width);
    cairo_set_line_join(cairo.get(), CAIRO_LINE_JOIN_ROUND);
    cairo_stroke(cairo.get());
    return TRUE;
}

BOOL Rectangle(HDC dc, int left, int top, int right, int bottom) {
    const auto context = FindContext(dc);
    if (!context) return FALSE;
    const RECT rect{left, top, right, bottom};
    const Brush& brush = context->Current<Brush>();
    const Pen& pen = context->Current<Pen>();
    // The brush fills the whole rectangle first, the frame is then drawn over its edge.
    if (!brush.hollow) context->Fill(rect, brush.color);
    if (pen.style != PS_NULL) context->Frame(rect, pen.color, pen.width);
    return TRUE;
}

BOOL RoundRect(HDC dc, int left, int top, int right, int bottom, int cornerWidth, int cornerHeight) {
    if (left >= right || top >= bottom) return FALSE;
    return DrawShape(dc, [&](cairo_t* cairo, double inset) {
        // A corner is at most as wide as the shape, so opposite arcs can meet but not cross. A
        // corner of 10 with a pen of 1 gives 5 - 0.5 = 4.5. The lower limit keeps square corners
        // from scaling by zero, which cairo treats as an error.
        const double radiusX = std::clamp((std::min(cornerWidth, right - left)) / 2.0 - inset, 0.01, 1e6);
        const double radiusY = std::clamp((std::min(cornerHeight, bottom - top)) / 2.0 - inset, 0.01, 1e6);
        TraceRounded(cairo, left + inset, top + inset, right - inset, bottom - inset, radiusX, radiusY);
    });
}

BOOL Ellipse(HDC dc, int left, int top, int right, int bottom) {
    // Corners as large as the rectangle have their four centers in one point, so no straight side
    // is left.
    return RoundRect(dc, left, top, right, bottom, right - left, bottom - top);
}

BOOL Polygon(HDC dc, const POINT* points, int count) {
    if (count < 3) return FALSE;
    return DrawShape(dc, [&](cairo_t* cairo, double inset) {
        const double middle = inset > 0 ? 0.5 : 0;  // without a pen the corners are those of pixels
        for (const POINT& point : std::span(points, static_cast<std::size_t>(count))) {
            // `inset` is not used as a distance here, it just tells whether there is a pen.
            cairo_line_to(cairo, point.x + middle, point.y + middle);
        }
        cairo_close_path(cairo);
    });
}

int FillRect(HDC dc, const RECT* rect, HBRUSH handle) {
    const auto context = FindContext(dc);
    const GdiObjectPtr object = FindGdiObject(handle);
    const Brush* brush = Get<Brush>(object);
    if (!context || !brush || !rect) return 0;
    // A hollow brush paints nothing and still counts as success.
    if (!brush->hollow) context->Fill(*rect, brush->color);
    return 1;
}

int FrameRect(HDC dc, const RECT* rect, HBRUSH handle) {
    const auto context = FindContext(dc);
    const GdiObjectPtr object = FindGdiObject(handle);
    const Brush* brush = Get<Brush>(object);
    if (!context || !brush || !rect) return 0;
    // The frame takes the brush's colour. The selected pen plays no part.
    if (!brush->hollow) context->Frame(*rect, brush->color);
    return 1;
}

BOOL DrawFocusRect(HDC dc, const RECT* rect) {
    const auto context = FindContext(dc);
    if (!context || !rect || IsRectEmpty(rect)) return FALSE;
    const int width = rect->right - rect->left;
    const int height = rect->bottom - rect->top;
    DrawDots(*context, rect->left, rect->top, width, true);
    // `right` and `bottom` are just outside the rectangle, so its last row and column are one
    // less.
    DrawDots(*context, rect->left, rect->bottom - 1, width, true);
    DrawDots(*context, rect->left, rect->top, height, false);
    DrawDots(*context, rect->right - 1, rect->top, height, false);
    return TRUE;
}

COLORREF GetPixel(HDC dc, int x, int y) {
    const auto context = FindContext(dc);
    const auto picture = context ? context->PictureToRead() : nullptr;
    if (!picture) return CLR_INVALID;
    // The clip and the picture count from the picture's corner, so the origin is added first. The
    // test against the bounds keeps the read inside the picture's rows.
    const POINT point{x + context->state.origin.x, y + context->state.origin.y};
    const RECT bounds = picture->Bounds();
    return PtInRect(&context->state.clip, point) && PtInRect(&bounds, point)
               ? ColorOf(picture->Row(point.y)[point.x])
               : CLR_INVALID;
}
