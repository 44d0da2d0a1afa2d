/*
 * Allocates pictures and copies or fills rectangles of them, clipped to their bounds. Create
 * checks the size before the constructor allocates, and answers both a bad size and a lack of
 * memory with null.
 */
#include "platform/window/Surface.h"

#include <algorithm>
#include <new>

#include "platform/window/Rect.h"

std::shared_ptr<Surface> Surface::Create(int width, int height) {
    if (!IsSensibleSize(width, height)) return nullptr;
    try {
        return std::make_shared<Surface>(width, height);
    } catch (const std::bad_alloc&) {
        return nullptr;
    }
}

bool Surface::IsSensibleSize(std::int64_t width, std::int64_t height) {
    constexpr std::int64_t longestSide = 32000;  // what Cairo draws on
    constexpr std::int64_t largestArea = 1 << 25;
    // The sides are checked before the product, which therefore cannot overflow. The area limit is
    // 33,554,432 pixels, or 128 MiB.
    return width > 0 && height > 0 && width <= longestSide && height <= longestSide &&
           width * height <= largestArea;
}

Surface::Surface(int width, int height)
    : width_(width), height_(height), pixels_(static_cast<std::size_t>(width) * height) {}

void Surface::Fill(const RECT& rect, std::uint32_t pixel) {
    const RECT bounds = Bounds();
    RECT inside;
    if (!IntersectRect(&inside, &rect, &bounds)) return;
    for (int y = inside.top; y < inside.bottom; ++y) {
        std::fill(Row(y) + inside.left, Row(y) + inside.right, pixel);
    }
}

std::shared_ptr<Surface> Surface::Cut(const RECT& part) const {
    auto cut = Create(part.right - part.left, part.bottom - part.top);
    const RECT bounds = Bounds();
    RECT inside;
    // Without an overlap the cut stays transparent, in the full size asked for.
    if (!cut || !IntersectRect(&inside, &part, &bounds)) return cut;
    for (int y = inside.top; y < inside.bottom; ++y) {
        // A part starting at x = -5 has its first source pixel, 0, copied to column 5.
        std::copy(Row(y) + inside.left, Row(y) + inside.right,
                  cut->Row(y - part.top) + inside.left - part.left);
    }
    return cut;
}
