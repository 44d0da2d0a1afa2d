#include "platform/window/Image.h"

#include "platform/system/File.h"
#include "platform/window/CairoCanvas.h"
#include "platform/window/DrawnPicture.h"
#include "platform/window/GdiObject.h"
#include "platform/window/Icon.h"
#include "platform/window/ImageDecoder.h"
#include "platform/window/Resource.h"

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

void TakeUsualSize(UINT type, UINT flags, int& width, int& height) {
    if (type != IMAGE_ICON || !(flags & LR_DEFAULTSIZE)) return;
    if (width == 0) width = usualIconSize;
    if (height == 0) height = usualIconSize;
}

HANDLE LoadResource(HINSTANCE instance, LPCWSTR name, UINT type, int width, int height, UINT flags) {
    constexpr DWORD ERROR_RESOURCE_NAME_NOT_FOUND = 1814;
    const auto lines = FindPicture(instance, name, type);
    if (!lines) {
        SetLastError(ERROR_RESOURCE_NAME_NOT_FOUND);
        return nullptr;
    }
    TakeUsualSize(type, flags, width, height);
    return AddImage(type, DrawPicture(*lines, width, height));
}

}  // namespace

HBITMAP CreateCompatibleBitmap(HDC, int width, int height) {
    const auto picture = Surface::Create(width, height);
    if (picture) picture->Fill(picture->Bounds(), PixelOf(RGB(0, 0, 0)));
    return AddBitmap(picture);
}

HANDLE LoadImageFromBytes(std::string_view bytes, UINT type, int width, int height, UINT flags) {
    TakeUsualSize(type, flags, width, height);
    const auto picture = type == IMAGE_ICON     ? DecodeIco(bytes, width)
                         : type == IMAGE_BITMAP ? DecodeBmp(bytes)
                                                : nullptr;
    return picture ? AddImage(type, Scale(*picture, width, height)) : nullptr;
}

HANDLE LoadImageW(HINSTANCE instance, LPCWSTR name, UINT type, int width, int height, UINT flags) {
    if (!(flags & LR_LOADFROMFILE)) return LoadResource(instance, name, type, width, height, flags);
    std::string bytes;
    if (const DWORD error = ReadWholeFile(name, bytes)) {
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
