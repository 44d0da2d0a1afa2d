/*
 * Turns lines of text into a picture drawn with Cairo. DrawPicture reads the grid, scales the
 * context so that grid units fill the wanted size, and hands the lines one by one to DrawShape,
 * which looks up the kind in `shapes`, checks the count of numbers and calls its drawing function.
 * The small Take functions cut words and lines off the front of a view without copying, so the
 * views hold as long as the caller's text. FindIcon cuts one picture out of a library for
 * DrawPicture to draw.
 */
#include "platform/window/DrawnPicture.h"

#include <charconv>
#include <cmath>
#include <vector>

#include "platform/window/CairoCanvas.h"

namespace {

constexpr double fullCircle = 6.283185307179586;

// Cuts off the part before `end` and drops `end` itself: "box #FF0000" up to a blank gives "box"
// and leaves "#FF0000". Without an `end` the whole rest is taken.
std::string_view TakeUpTo(std::string_view& rest, char end) {
    const std::size_t length = rest.find(end);
    const std::string_view taken = rest.substr(0, length);
    rest.remove_prefix(length == std::string_view::npos ? rest.size() : length + 1);
    return taken;
}

std::string_view TakeWord(std::string_view& line) {
    // A line of blanks becomes empty here and gives an empty word, which is how ReadNumbers knows
    // that it is done.
    line.remove_prefix(std::min(line.find_first_not_of(' '), line.size()));
    return TakeUpTo(line, ' ');
}

std::string_view TakeLine(std::string_view& text) {
    std::string_view line = TakeUpTo(text, '\n');
    if (line.ends_with('\r')) line.remove_suffix(1);
    return line;
}

// Takes exactly "#" and six hex digits: "#FF8000" gives red 255, green 128, blue 0. `color` is
// written even when the answer is false, so look at the answer first.
bool ReadColor(std::string_view word, COLORREF& color) {
    unsigned value = 0;
    if (word.size() != 7 || word[0] != '#') return false;
    const auto [end, error] = std::from_chars(word.data() + 1, word.data() + word.size(), value, 16);
    color = RGB(value >> 16, value >> 8 & 0xFF, value & 0xFF);
    return error == std::errc() && end == word.data() + word.size();
}

bool ReadNumbers(std::string_view words, std::vector<double>& numbers) {
    constexpr double most = 1000;
    for (std::string_view word = TakeWord(words); !word.empty(); word = TakeWord(words)) {
        double number = 0;
        const char* last = word.data() + word.size();
        const auto [end, error] = std::from_chars(word.data(), last, number, std::chars_format::fixed);
        // A word must be read to its end, so "3x" and "1e3" are refused. The comparison is negated
        // so that it refuses NaN, too.
        if (error != std::errc() || end != last || !(std::abs(number) <= most)) return false;
        numbers.push_back(number);
    }
    return true;
}

using Numbers = const std::vector<double>&;

// Without a current point, Cairo takes the first line_to as a move, so the path starts at the
// first point.
void TracePoints(cairo_t* cairo, Numbers numbers, std::size_t first) {
    for (std::size_t i = first; i + 1 < numbers.size(); i += 2)
        cairo_line_to(cairo, numbers[i], numbers[i + 1]);
}

void DrawBox(cairo_t* cairo, Numbers numbers) {
    // The text has the right and bottom edges, Cairo wants a size: 2 3 10 8 is 8 wide and 5 high.
    cairo_rectangle(cairo, numbers[0], numbers[1], numbers[2] - numbers[0], numbers[3] - numbers[1]);
    cairo_fill(cairo);
}

void DrawDisc(cairo_t* cairo, Numbers numbers) {
    cairo_arc(cairo, numbers[0], numbers[1], std::abs(numbers[2]), 0, fullCircle);
    cairo_fill(cairo);
}

// The stroke lies half on each side of the radius: radius 5 and width 2 cover 4 to 6.
void DrawRing(cairo_t* cairo, Numbers numbers) {
    cairo_set_line_width(cairo, std::abs(numbers[3]));
    cairo_arc(cairo, numbers[0], numbers[1], std::abs(numbers[2]), 0, fullCircle);
    cairo_stroke(cairo);
}

void DrawArea(cairo_t* cairo, Numbers numbers) {
    TracePoints(cairo, numbers, 0);
    // Filling closes the outline, so the first point need not be repeated.
    cairo_fill(cairo);
}

void DrawLine(cairo_t* cairo, Numbers numbers) {
    cairo_set_line_width(cairo, std::abs(numbers[0]));
    // Number 0 is the width; the points begin after it.
    TracePoints(cairo, numbers, 1);
    cairo_stroke(cairo);
}

struct Shape {
    std::string_view name;
    // The exact count, or the least one when `more` is set: three points for an area, a width and
    // two points for a line. The drawing functions index without checking, so it must cover what
    // they read.
    std::size_t numbers;
    bool more;  // any number of further points
    void (*draw)(cairo_t* cairo, Numbers numbers);
};
constexpr Shape shapes[] = {
    {"box", 4, false, &DrawBox},  {"disc", 3, false, &DrawDisc}, {"ring", 4, false, &DrawRing},
    {"area", 6, true, &DrawArea}, {"line", 5, true, &DrawLine},
};

bool DrawShape(cairo_t* cairo, std::string_view line) {
    const std::string_view name = TakeWord(line);
    COLORREF color = 0;
    std::vector<double> numbers;
    if (!ReadColor(TakeWord(line), color) || !ReadNumbers(line, numbers)) return false;
    for (const Shape& shape : shapes) {
        if (shape.name != name) continue;
        // Further numbers must come in pairs. A line with 7 has one point more than the least 5;
        // with 6 it is refused.
        const bool fits = shape.more
                              ? numbers.size() >= shape.numbers && (numbers.size() - shape.numbers) % 2 == 0
                              : numbers.size() == shape.numbers;
        if (!fits) return false;
        SetColor(cairo, color);
        // Leaves no current point, which TracePoints relies on.
        cairo_new_path(cairo);
        shape.draw(cairo, numbers);
        return true;
    }
    return false;
}

bool SaysSomething(std::string_view line) {
    // The "//" has to stand at the very beginning; after a blank the line is read as a shape.
    return line.find_first_not_of(' ') != std::string_view::npos && !line.starts_with("//");
}

// Takes the line "grid WIDTH HEIGHT" when that is the first one.
SIZE TakeGrid(std::string_view& lines) {
    std::string_view rest = lines;
    std::string_view line = TakeLine(rest);
    std::vector<double> numbers;
    // `lines` is left as it was, so the first line is still drawn as a shape.
    if (TakeWord(line) != "grid") return {16, 16};
    // A faulty grid line gives the size 0 x 0, which DrawPicture refuses.
    if (!ReadNumbers(line, numbers) || numbers.size() != 2) return {};
    lines = rest;
    // Fractions are cut off: 16.9 counts as 16, and 0.5 becomes 0, which is refused.
    return {static_cast<LONG>(numbers[0]), static_cast<LONG>(numbers[1])};
}

}  // namespace

std::shared_ptr<Surface> DrawPicture(std::string_view lines, int width, int height) {
    const SIZE grid = TakeGrid(lines);
    if (grid.cx <= 0 || grid.cy <= 0) return nullptr;
    if (width <= 0) width = grid.cx;
    if (height <= 0) height = grid.cy;
    auto picture = Surface::Create(width, height);
    if (!picture) return nullptr;
    const CairoContext cairo = CairoOn(*picture);
    // The two directions scale apart, so a size of other proportions stretches the picture. A grid
    // of 16 x 15 at 32 x 30 doubles both.
    cairo_scale(cairo.get(), static_cast<double>(width) / grid.cx, static_cast<double>(height) / grid.cy);
    cairo_set_line_cap(cairo.get(), CAIRO_LINE_CAP_ROUND);
    cairo_set_line_join(cairo.get(), CAIRO_LINE_JOIN_ROUND);
    while (!lines.empty()) {
        const std::string_view line = TakeLine(lines);
        // One faulty line gives up the whole picture.
        if (SaysSomething(line) && !DrawShape(cairo.get(), line)) return nullptr;
    }
    return picture;
}

std::string_view FindIcon(std::string_view library, int number) {
    bool found = false;
    const char* begin = nullptr;
    while (!library.empty()) {
        // Remembered before the line is taken, as this is where the icon before it ends.
        const char* const lineBegin = library.data();
        std::string_view line = TakeLine(library);
        if (TakeWord(line) != "icon") continue;
        if (found) return {begin, static_cast<std::size_t>(lineBegin - begin)};
        // Compared as text, so "07" is not icon 7.
        found = TakeWord(line) == std::to_string(number);
        begin = library.data();
    }
    return found ? std::string_view(begin, static_cast<std::size_t>(library.data() - begin))
                 : std::string_view();
}
