#include "ui/framework/Bitmaps.h"

#include <algorithm>

#include "platform/system/Module.h"
#include "platform/window/Resource.h"

GdiObjectPtr LoadBitmapFile(const std::wstring& path, SIZE size) {
    return GdiObjectPtr(static_cast<HBITMAP>(LoadImageW(nullptr, path.c_str(), IMAGE_BITMAP, size.cx, size.cy,
                                                        LR_LOADFROMFILE | LR_CREATEDIBSECTION)));
}

GdiObjectPtr LoadBitmapResource(int id, SIZE size) {
    static const char inThisModule = 0;
    return GdiObjectPtr(
        static_cast<HBITMAP>(LoadImageW(ModuleOfAddress(&inThisModule), MAKEINTRESOURCEW(id), IMAGE_BITMAP,
                                        size.cx, size.cy, LR_CREATEDIBSECTION)));
}

SIZE GetFittingSize(HBITMAP bitmap, int maxHeight) {
    BITMAP picture;
    if (!GetObjectW(bitmap, sizeof picture, &picture)) return {};
    if (picture.bmHeight <= maxHeight) return {picture.bmWidth, picture.bmHeight};
    return {std::max(picture.bmWidth * maxHeight / picture.bmHeight, 1), maxHeight};
}
