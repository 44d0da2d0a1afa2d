#pragma once

#include <utility>

#include "platform/window/Window.h"

// A window's handle with the platform's functions as members. Copying it copies the handle.
class CWindow {
public:
    CWindow(HWND window = nullptr) : m_hWnd(window) {}
    operator HWND() const { return m_hWnd; }

    void Attach(HWND window) { m_hWnd = window; }
    HWND Detach() { return std::exchange(m_hWnd, nullptr); }

    BOOL IsWindow() const { return ::IsWindow(m_hWnd); }
    BOOL DestroyWindow() { return ::DestroyWindow(m_hWnd); }  // the handle then reads dead

    LRESULT SendMessage(UINT message, WPARAM wParam = 0, LPARAM lParam = 0) const {
        return ::SendMessageW(m_hWnd, message, wParam, lParam);
    }
    BOOL PostMessage(UINT message, WPARAM wParam = 0, LPARAM lParam = 0) const {
        return ::PostMessageW(m_hWnd, message, wParam, lParam);
    }

    HWND GetParent() const { return ::GetParent(m_hWnd); }
    BOOL IsChild(HWND window) const { return ::IsChild(m_hWnd, window); }
    HWND GetDlgItem(int id) const { return ::GetDlgItem(m_hWnd, id); }
    int GetDlgCtrlID() const { return ::GetDlgCtrlID(m_hWnd); }

    HWND m_hWnd = nullptr;
};
