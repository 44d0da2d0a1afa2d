#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "platform/window/SystemValues.h"

// A picture in memory: of a window, a bitmap or an icon. One number for each pixel, 0xAARRGGBB, its colours
// multiplied by alpha; all zero is transparent. For the files of this folder only.
class Surface {
public:
    // Transparent; null when the size is not sensible.
    static std::shared_ptr<Surface> Create(int width, int height);
    static bool IsSensibleSize(std::int64_t width, std::int64_t height);

    Surface(int width, int height);  // of a sensible size

    int Width() const { return width_; }
    int Height() const { return height_; }
    RECT Bounds() const { return {0, 0, width_, height_}; }

    std::uint32_t* Row(int y) { return pixels_.data() + static_cast<std::size_t>(y) * width_; }
    const std::uint32_t* Row(int y) const { return pixels_.data() + static_cast<std::size_t>(y) * width_; }

    // What lies outside is left out.
    void Fill(const RECT& rect, std::uint32_t pixel);
    // A copy, transparent where the part reaches outside; null when its size is not sensible.
    std::shared_ptr<Surface> Cut(const RECT& part) const;

private:
    const int width_;
    const int height_;
    std::vector<std::uint32_t> pixels_;
};

constexpr std::uint32_t PixelOf(COLORREF color) {
    return 0xFF000000 | (color & 0xFF) << 16 | (color & 0xFF00) | (color >> 16 & 0xFF);
}

// A transparent pixel is seen over black.
constexpr COLORREF ColorOf(std::uint32_t pixel) {
    return (pixel & 0xFF) << 16 | (pixel & 0xFF00) | (pixel >> 16 & 0xFF);
}

// From a colour and an opacity of their own, as image files have them.
constexpr std::uint32_t PixelOf(std::uint32_t red, std::uint32_t green, std::uint32_t blue,
                                std::uint32_t alpha) {
    const auto part = [alpha](std::uint32_t value) { return (value * alpha + 127) / 255; };
    return alpha << 24 | part(red) << 16 | part(green) << 8 | part(blue);
}
