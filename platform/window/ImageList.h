#pragma once

#include "platform/window/Image.h"

// Lists of images of one size, for trees and toolbars. They copy what is put into them.

using HIMAGELIST = struct ImageListHandle*;

inline constexpr UINT ILC_MASK = 0x0001;
inline constexpr UINT ILC_COLOR32 = 0x0020;

HIMAGELIST ImageList_Create(int width, int height, UINT flags, int initial, int grow);
BOOL ImageList_Destroy(HIMAGELIST list);

// The index of the first new image, or -1. A bitmap may hold several beside each other.
int ImageList_AddMasked(HIMAGELIST list, HBITMAP bitmap, COLORREF transparentColor);
int ImageList_ReplaceIcon(HIMAGELIST list, int index, HICON icon);  // -1 appends
inline int ImageList_AddIcon(HIMAGELIST list, HICON icon) {
    return ImageList_ReplaceIcon(list, -1, icon);
}
BOOL ImageList_Remove(HIMAGELIST list, int index);  // -1: all
inline BOOL ImageList_RemoveAll(HIMAGELIST list) {
    return ImageList_Remove(list, -1);
}

int ImageList_GetImageCount(HIMAGELIST list);
BOOL ImageList_GetIconSize(HIMAGELIST list, int* width, int* height);

inline constexpr UINT ILD_NORMAL = 0x0000;
inline constexpr UINT ILD_TRANSPARENT = 0x0001;
inline constexpr UINT ILD_BLEND50 = 0x0004;  // half transparent, as disabled images are
BOOL ImageList_Draw(HIMAGELIST list, int index, HDC dc, int x, int y, UINT style);
