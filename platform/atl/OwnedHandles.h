#pragma once

#include <memory>

#include "platform/window/Image.h"
#include "platform/window/ImageList.h"

// Owners of handles: what they hold is deleted once, with them.
//
//     const GdiObjectPtr font(CreateFontIndirectW(&description));
//     title.SendMessage(WM_SETFONT, reinterpret_cast<WPARAM>(font.get()));

template <auto Delete>
struct DeleteHandle {
    template <class Handle>
    void operator()(Handle handle) const {
        Delete(handle);
    }
};

using GdiObjectPtr = std::unique_ptr<std::remove_pointer_t<HGDIOBJ>, DeleteHandle<&DeleteObject>>;
using IconPtr = std::unique_ptr<std::remove_pointer_t<HICON>, DeleteHandle<&DestroyIcon>>;
using ImageListPtr = std::unique_ptr<std::remove_pointer_t<HIMAGELIST>, DeleteHandle<&ImageList_Destroy>>;
