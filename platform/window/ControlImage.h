#pragma once

#include "platform/window/Image.h"
#include "platform/window/Surface.h"
#include "platform/window/Theme.h"

// The image that a program has given to a control. It stays the program's: once that has deleted it, nothing
// is drawn.
class ControlImage {
public:
    // Gives back the one before.
    HANDLE Set(UINT type, HANDLE image);  // IMAGE_BITMAP or IMAGE_ICON

    SIZE Size() const;  // empty without an image
    void Draw(HDC dc, int x, int y, const ControlState& state) const;

private:
    std::shared_ptr<const Surface> Picture() const;

    UINT type_ = IMAGE_BITMAP;
    HANDLE image_ = nullptr;
};
