#pragma once

#include <memory>
#include <variant>

#include "platform/window/Font.h"
#include "platform/window/Surface.h"

// What stands behind the handles of pens, brushes, fonts and bitmaps. For the files of this folder only.

struct Pen {
    int style = PS_SOLID;
    int width = 1;
    COLORREF color = 0;
};

struct Brush {
    COLORREF color = 0;
    bool hollow = false;
};

struct Bitmap {
    std::shared_ptr<Surface> picture;  // null for the one that each new context has
};

// Never changed, so a context goes on with it when the handle is deleted. Only a bitmap's picture changes.
using GdiObject = std::variant<Pen, Brush, Font, Bitmap>;
using GdiObjectPtr = std::shared_ptr<const GdiObject>;

// Null when there are too many.
HGDIOBJ AddGdiObject(GdiObject object);
// Also for stock objects and for COLOR_... + 1; null for a dead handle.
GdiObjectPtr FindGdiObject(HGDIOBJ handle);

template <class T>
const T* Get(const GdiObjectPtr& object) {
    return object ? std::get_if<T>(object.get()) : nullptr;
}

// The picture of a bitmap; null for anything else.
std::shared_ptr<Surface> PictureOf(HBITMAP bitmap);
HBITMAP AddBitmap(std::shared_ptr<Surface> picture);  // null for null

// What each new context has selected for a bitmap.
HBITMAP DefaultBitmap();
