#pragma once

#include <cairo.h>
#include <memory>

#include "platform/window/Surface.h"

// Cairo's hands on a picture: for smooth shapes, text and scaled copies. For the files of this folder only.

struct CairoDeleter {
    void operator()(cairo_t* context) const { cairo_destroy(context); }
    void operator()(cairo_surface_t* surface) const { cairo_surface_destroy(surface); }
};
using CairoSurface = std::unique_ptr<cairo_surface_t, CairoDeleter>;
using CairoContext = std::unique_ptr<cairo_t, CairoDeleter>;

// The surface's pixels, which it does not keep alive. Each user has its own, so threads may share a picture
// that nobody changes.
CairoSurface WrapForCairo(const Surface& surface);
CairoContext CairoOn(Surface& surface);

void SetColor(cairo_t* cairo, COLORREF color);
void ClipTo(cairo_t* cairo, const RECT& rect);

// Draws `source` over `rect`, scaled to fit. The source may not be the picture that is drawn on.
void DrawSurface(cairo_t* cairo, const RECT& rect, const Surface& source, cairo_filter_t filter,
                 double opacity = 1);
