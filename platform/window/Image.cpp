#include "platform/window/Image.h"

#include "platform/system/File.h"
#include "platform/window/CairoCanvas.h"
#include "platform/window/GdiObject.h"
#include "platform/window/Icon.h"
#include "platform/window/ImageDecoder.h"

namespace {

constexpr int usualIconSize = 32;

// A copy; 0 is the picture's own size.
std::shared_ptr<Surface> Scale(const Surface& picture, int width, int height) {
    if (width <= 0) width = picture.Width();
    if (height <= 0) height = picture.Height();
    if (width == picture.Width() && height == picture.Height()) return picture.Cut(picture.Bounds());
    auto scaled = Surface::Create(width, height);
    if (scaled) DrawSurface(CairoOn(*scaled).get(), scaled->Bounds(), picture, CAIRO_FILTER_GOOD);
    return scaled;
}

// Null becomes a null handle.
HANDLE AddImage(UINT type, std::shared_ptr<Surface> picture) {
    if (type == IMAGE_ICON) return AddIcon(std::move(picture));
    return AddBitmap(std::move(picture));
}

}  // namespace

HBITMAP CreateCompatibleBitmap(HDC, int width, int height) {
    const auto picture = Surface::Create(width, height);
    if (picture) picture->Fill(picture->Bounds(), PixelOf(RGB(0, 0, 0)));
    return AddBitmap(picture);
}

HANDLE LoadImageFromBytes(std::string_view bytes, UINT type, int width, int height, UINT flags) {
    if (type == IMAGE_ICON && flags & LR_DEFAULTSIZE) {
        if (width == 0) width = usualIconSize;
        if (height == 0) height = usualIconSize;
    }
    const auto picture = type == IMAGE_ICON     ? DecodeIco(bytes, width)
                         : type == IMAGE_BITMAP ? DecodeBmp(bytes)
                                                : nullptr;
    return picture ? AddImage(type, Scale(*picture, width, height)) : nullptr;
}

HANDLE LoadImageW(HINSTANCE, LPCWSTR name, UINT type, int width, int height, UINT flags) {
    constexpr DWORD ERROR_RESOURCE_TYPE_NOT_FOUND = 1813;
    std::string bytes;
    const DWORD error = flags & LR_LOADFROMFILE ? ReadWholeFile(name, bytes) : ERROR_RESOURCE_TYPE_NOT_FOUND;
    if (error != 0) {
        SetLastError(error);
        return nullptr;
    }
    return LoadImageFromBytes(bytes, type, width, height, flags);
}

HANDLE CopyImage(HANDLE image, UINT type, int width, int height, UINT) {
    const std::shared_ptr<const Surface> picture =
        type == IMAGE_ICON ? PictureOf(static_cast<HICON>(image)) : PictureOf(static_cast<HBITMAP>(image));
    return picture ? AddImage(type, Scale(*picture, width, height)) : nullptr;
}
