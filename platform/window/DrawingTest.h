#pragma once

#include <gtest/gtest.h>
#include <string>

#include "platform/window/Image.h"

// A small bitmap to draw on, and what is on it as text: one letter for each pixel. For tests.
class Canvas {
public:
    Canvas(int width, int height)
        : width_(width),
          height_(height),
          dc_(CreateCompatibleDC(nullptr)),
          bitmap_(CreateCompatibleBitmap(dc_, width, height)) {
        SelectObject(dc_, bitmap_);
        Clear();
    }
    ~Canvas() {
        DeleteDC(dc_);
        DeleteObject(bitmap_);
    }
    Canvas(const Canvas&) = delete;
    Canvas& operator=(const Canvas&) = delete;

    operator HDC() const { return dc_; }
    HBITMAP Bitmap() const { return bitmap_; }

    void Clear() {
        const RECT all{0, 0, width_, height_};
        FillRect(dc_, &all, static_cast<HBRUSH>(GetStockObject(WHITE_BRUSH)));
    }

    void SetPixel(int x, int y, COLORREF color) const {
        const RECT pixel{x, y, x + 1, y + 1};
        const HBRUSH brush = CreateSolidBrush(color);
        FillRect(dc_, &pixel, brush);
        DeleteObject(brush);
    }

    // Rows that end with "/": "." white, "#" black, "r", "g" and "b" the pure colours, "?" anything else.
    std::string Text() const {
        std::string text;
        for (int y = 0; y < height_; ++y) {
            for (int x = 0; x < width_; ++x) text += LetterOf(GetPixel(dc_, x, y));
            text += '/';
        }
        return text;
    }

private:
    static char LetterOf(COLORREF color) {
        switch (color) {
            case RGB(255, 255, 255): return '.';
            case RGB(0, 0, 0): return '#';
            case RGB(255, 0, 0): return 'r';
            case RGB(0, 255, 0): return 'g';
            case RGB(0, 0, 255): return 'b';
            default: return '?';
        }
    }

    const int width_;
    const int height_;
    const HDC dc_;
    const HBITMAP bitmap_;
};

// Tests that leave no drawing object behind.
class DrawingTest : public testing::Test {
protected:
    ~DrawingTest() override { EXPECT_EQ(GetGuiResources(GetCurrentProcess(), GR_GDIOBJECTS), before_); }

private:
    const DWORD before_ = GetGuiResources(GetCurrentProcess(), GR_GDIOBJECTS);
};
