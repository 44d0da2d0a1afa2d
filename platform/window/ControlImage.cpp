/*
 * Keeps an image handle with its type and looks up the surface anew at each use, so that measuring
 * and drawing both cope with an image that has gone.
 */
#include "platform/window/ControlImage.h"

#include <utility>

#include "platform/window/DeviceContext.h"
#include "platform/window/Icon.h"

HANDLE ControlImage::Set(UINT type, HANDLE image) {
    type_ = type;
    return std::exchange(image_, image);
}

std::shared_ptr<const Surface> ControlImage::Picture() const {
    if (type_ == IMAGE_ICON) return PictureOf(static_cast<HICON>(image_));
    return PictureOf(static_cast<HBITMAP>(image_));
}

SIZE ControlImage::Size() const {
    const auto picture = Picture();
    if (!picture) return {};
    const RECT bounds = picture->Bounds();
    return {bounds.right, bounds.bottom};
}

// Draws unscaled with the top left corner at x and y. A disabled control shows its image at 40
// percent opacity.
void ControlImage::Draw(HDC dc, int x, int y, const ControlState& state) const {
    const auto picture = Picture();
    const auto context = FindContext(dc);
    const CairoContext cairo = picture && context ? context->Cairo() : nullptr;
    if (!cairo) return;
    const RECT bounds = picture->Bounds();
    DrawSurface(cairo.get(), {x, y, x + bounds.right, y + bounds.bottom}, *picture, CAIRO_FILTER_NEAREST,
                state.enabled ? 1 : 0.4);
}
