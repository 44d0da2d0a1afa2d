/*
 * Draws the pictures for error, question, warning and information with Cairo and hands them out by
 * icon id. Draw prepares a transparent surface and a round pen 3 wide, which the single drawing
 * functions rely on. The results are made on the first request and shared from then on.
 */
#include <array>

#include "platform/window/CairoCanvas.h"
#include "platform/window/Icon.h"

namespace {

constexpr int size = 32;
constexpr double middle = size / 2.0;
constexpr COLORREF white = RGB(255, 255, 255);
constexpr COLORREF dark = RGB(40, 40, 40);

void FillDisc(cairo_t* cairo, COLORREF color) {
    SetColor(cairo, color);
    // A full turn in radians; radius 14 around 16 leaves a margin of 2.
    cairo_arc(cairo, middle, middle, 14, 0, 6.2831853);
    cairo_fill(cairo);
}

// Needs an empty path, as after a fill or stroke: cairo_arc would otherwise draw a line from the
// current point to the dot.
void DrawDot(cairo_t* cairo, double y) {
    cairo_arc(cairo, middle, y, 2, 0, 6.2831853);
    cairo_fill(cairo);
}

void DrawError(cairo_t* cairo) {
    FillDisc(cairo, RGB(200, 40, 40));
    SetColor(cairo, white);
    cairo_move_to(cairo, 11, 11);
    cairo_line_to(cairo, 21, 21);
    cairo_move_to(cairo, 21, 11);
    cairo_line_to(cairo, 11, 21);
    cairo_stroke(cairo);
}

void DrawQuestion(cairo_t* cairo) {
    FillDisc(cairo, RGB(0, 103, 192));
    SetColor(cairo, white);
    // Angles run clockwise here, as y points down: from the left over the top to 0.7 past the
    // right. The next line joins that end to the stem.
    cairo_arc(cairo, middle, 12.5, 4, 3.1415927, 6.2831853 + 0.7);
    cairo_line_to(cairo, middle, 19);
    cairo_stroke(cairo);
    DrawDot(cairo, 23);
}

void DrawWarning(cairo_t* cairo) {
    SetColor(cairo, RGB(250, 190, 30));
    cairo_move_to(cairo, middle, 4);
    cairo_line_to(cairo, 29, 27);
    cairo_line_to(cairo, 3, 27);
    cairo_close_path(cairo);
    // Keeps the path, so that the stroke below can follow the same triangle.
    cairo_fill_preserve(cairo);
    cairo_set_line_width(cairo, 2);  // rounds the corners
    cairo_stroke(cairo);
    cairo_set_line_width(cairo, 3);
    SetColor(cairo, dark);
    cairo_move_to(cairo, middle, 12);
    cairo_line_to(cairo, middle, 18.5);
    cairo_stroke(cairo);
    DrawDot(cairo, 23.5);
}

void DrawInformation(cairo_t* cairo) {
    FillDisc(cairo, RGB(0, 103, 192));
    SetColor(cairo, white);
    DrawDot(cairo, 9.5);
    cairo_move_to(cairo, middle, 15);
    cairo_line_to(cairo, middle, 22.5);
    cairo_stroke(cairo);
}

std::shared_ptr<const Surface> Draw(void (*draw)(cairo_t*)) {
    auto picture = std::make_shared<Surface>(size, size);
    const CairoContext cairo = CairoOn(*picture);
    cairo_set_line_width(cairo.get(), 3);
    cairo_set_line_cap(cairo.get(), CAIRO_LINE_CAP_ROUND);
    cairo_set_line_join(cairo.get(), CAIRO_LINE_JOIN_ROUND);
    draw(cairo.get());
    return picture;
}

}  // namespace

std::shared_ptr<const Surface> SystemIcon(std::uintptr_t id) {
    // The order must follow the ids, which count up from IDI_ERROR: IDI_WARNING is two above it
    // and gets the third picture.
    static const std::array pictures{Draw(&DrawError), Draw(&DrawQuestion), Draw(&DrawWarning),
                                     Draw(&DrawInformation)};
    // Unsigned, so an id below IDI_ERROR wraps to a huge index and gives null too.
    const std::uintptr_t index = id - reinterpret_cast<std::uintptr_t>(IDI_ERROR);
    return index < pictures.size() ? pictures[index] : nullptr;
}
