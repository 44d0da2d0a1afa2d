#pragma once

#include <memory>

#include "platform/window/Gdi.h"
#include "platform/window/Image.h"
#include "platform/window/ImageList.h"

// Handles that delete what they stand for:
//
//     font_.reset(CreateFontIndirectW(&description));
//     SelectObject(dc, font_.get());
//
// Controls do not keep what they are given (WM_SETFONT, STM_SETIMAGE, TVM_SETIMAGELIST): it must live as long
// as they do. Never own what the system shares: stock objects, system brushes, the icons of LoadIconW.

template <auto Delete>
struct DeleteHandle {
    template <class T>
    void operator()(T* handle) const {
        Delete(handle);
    }
};

using FontPtr = std::unique_ptr<std::remove_pointer_t<HFONT>, DeleteHandle<&DeleteObject>>;
using BitmapPtr = std::unique_ptr<std::remove_pointer_t<HBITMAP>, DeleteHandle<&DeleteObject>>;
using BrushPtr = std::unique_ptr<std::remove_pointer_t<HBRUSH>, DeleteHandle<&DeleteObject>>;
using PenPtr = std::unique_ptr<std::remove_pointer_t<HPEN>, DeleteHandle<&DeleteObject>>;
using IconPtr = std::unique_ptr<std::remove_pointer_t<HICON>, DeleteHandle<&DestroyIcon>>;
using ImageListPtr = std::unique_ptr<std::remove_pointer_t<HIMAGELIST>, DeleteHandle<&ImageList_Destroy>>;
