/*
 * Lets cairo draw straight into a Surface's memory and paint one Surface onto another. Wrappers
 * are made for each use and own no pixels, so a Surface must outlive the contexts made on it.
 */
#include "platform/window/CairoCanvas.h"

CairoSurface WrapForCairo(const Surface& surface) {
    auto* pixels = reinterpret_cast<unsigned char*>(const_cast<std::uint32_t*>(surface.Row(0)));
    // The row length of four bytes per pixel requires rows that follow each other without a gap.
    return CairoSurface(cairo_image_surface_create_for_data(pixels, CAIRO_FORMAT_ARGB32, surface.Width(),
                                                            surface.Height(), surface.Width() * 4));
}

CairoContext CairoOn(Surface& surface) {
    // The wrapper's own handle ends with this statement; the context holds a reference that keeps
    // it alive.
    return CairoContext(cairo_create(WrapForCairo(surface).get()));
}

void SetColor(cairo_t* cairo, COLORREF color) {
    // Red is in the lowest byte: 0x0000FF becomes (1, 0, 0).
    cairo_set_source_rgb(cairo, (color & 0xFF) / 255.0, (color >> 8 & 0xFF) / 255.0,
                         (color >> 16 & 0xFF) / 255.0);
}

void ClipTo(cairo_t* cairo, const RECT& rect) {
    cairo_rectangle(cairo, rect.left, rect.top, rect.right - rect.left, rect.bottom - rect.top);
    cairo_clip(cairo);
}

void DrawSurface(cairo_t* cairo, const RECT& rect, const Surface& source, cairo_filter_t filter,
                 double opacity) {
    const int width = rect.right - rect.left;
    const int height = rect.bottom - rect.top;
    const bool scaled = width != source.Width() || height != source.Height();
    cairo_save(cairo);
    ClipTo(cairo, rect);
    cairo_translate(cairo, rect.left, rect.top);
    if (scaled) {
        cairo_scale(cairo, static_cast<double>(width) / source.Width(),
                    static_cast<double>(height) / source.Height());
    }
    cairo_set_source_surface(cairo, WrapForCairo(source).get(), 0, 0);
    // Filter and extend belong to the pattern that the line above has just created, so they must
    // be set after it.
    cairo_pattern_set_filter(cairo_get_source(cairo), scaled ? filter : CAIRO_FILTER_NEAREST);
    if (scaled) cairo_pattern_set_extend(cairo_get_source(cairo), CAIRO_EXTEND_PAD);  // no soft edge
    if (opacity < 1) {
        cairo_paint_with_alpha(cairo, opacity);
    } else {
        cairo_paint(cairo);
    }
    cairo_restore(cairo);
}
