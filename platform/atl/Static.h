#pragma once

#include "platform/atl/Window.h"
#include "platform/window/Image.h"
#include "platform/window/StaticMessages.h"

// A static control. The images stay the program's; setting one gives the one before back.
class CStatic : public CWindow {
public:
    using CWindow::CWindow;

    HWND Create(HWND parent, const RECT& rect, LPCWSTR text = nullptr, DWORD style = WS_CHILD | WS_VISIBLE,
                DWORD exStyle = 0, std::uintptr_t id = 0) {
        m_hWnd =
            CreateWindowExW(exStyle, L"STATIC", text, style, rect.left, rect.top, rect.right - rect.left,
                            rect.bottom - rect.top, parent, reinterpret_cast<HMENU>(id), nullptr, nullptr);
        return m_hWnd;
    }

    HICON SetIcon(HICON icon) {
        return reinterpret_cast<HICON>(SendMessage(STM_SETICON, reinterpret_cast<WPARAM>(icon)));
    }
    HBITMAP SetBitmap(HBITMAP bitmap) {
        return reinterpret_cast<HBITMAP>(
            SendMessage(STM_SETIMAGE, IMAGE_BITMAP, reinterpret_cast<LPARAM>(bitmap)));
    }
};
