#pragma once

#include <string>
#include <utility>

#include "platform/window/Input.h"
#include "platform/window/Painting.h"
#include "platform/window/Rect.h"
#include "platform/window/Timer.h"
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

    DWORD GetStyle() const { return static_cast<DWORD>(::GetWindowLongPtrW(m_hWnd, GWL_STYLE)); }
    DWORD GetExStyle() const { return static_cast<DWORD>(::GetWindowLongPtrW(m_hWnd, GWL_EXSTYLE)); }
    // Whether the style is another one now.
    BOOL ModifyStyle(DWORD remove, DWORD add) { return ChangeStyle(GWL_STYLE, remove, add); }
    BOOL ModifyStyleEx(DWORD remove, DWORD add) { return ChangeStyle(GWL_EXSTYLE, remove, add); }

    BOOL SetWindowText(LPCWSTR text) { return ::SetWindowTextW(m_hWnd, text); }
    std::wstring GetWindowText() const {
        std::wstring text(static_cast<std::size_t>(::GetWindowTextLengthW(m_hWnd)) + 1, 0);
        text.resize(
            static_cast<std::size_t>(::GetWindowTextW(m_hWnd, text.data(), static_cast<int>(text.size()))));
        return text;
    }

    BOOL GetWindowRect(RECT* rect) const { return ::GetWindowRect(m_hWnd, rect); }
    BOOL GetClientRect(RECT* rect) const { return ::GetClientRect(m_hWnd, rect); }
    BOOL ClientToScreen(POINT* point) const { return ::ClientToScreen(m_hWnd, point); }
    BOOL ScreenToClient(POINT* point) const { return ::ScreenToClient(m_hWnd, point); }
    BOOL ScreenToClient(RECT* rect) const {
        POINT corners[] = {{rect->left, rect->top}, {rect->right, rect->bottom}};
        ::MapWindowPoints(nullptr, m_hWnd, corners, 2);
        *rect = {corners[0].x, corners[0].y, corners[1].x, corners[1].y};
        return IsWindow();
    }
    BOOL MoveWindow(int x, int y, int width, int height, BOOL repaint = TRUE) {
        return ::MoveWindow(m_hWnd, x, y, width, height, repaint);
    }
    BOOL MoveWindow(const RECT& rect, BOOL repaint = TRUE) {
        return MoveWindow(rect.left, rect.top, rect.right - rect.left, rect.bottom - rect.top, repaint);
    }
    BOOL SetWindowPos(HWND insertAfter, int x, int y, int width, int height, UINT flags) {
        return ::SetWindowPos(m_hWnd, insertAfter, x, y, width, height, flags);
    }

    BOOL ShowWindow(int command) { return ::ShowWindow(m_hWnd, command); }
    BOOL IsWindowVisible() const { return ::IsWindowVisible(m_hWnd); }
    BOOL EnableWindow(BOOL enable = TRUE) { return ::EnableWindow(m_hWnd, enable); }
    BOOL IsWindowEnabled() const { return ::IsWindowEnabled(m_hWnd); }
    HWND SetFocus() { return ::SetFocus(m_hWnd); }

    BOOL Invalidate(BOOL erase = TRUE) { return ::InvalidateRect(m_hWnd, nullptr, erase); }
    BOOL InvalidateRect(const RECT* rect, BOOL erase = TRUE) { return ::InvalidateRect(m_hWnd, rect, erase); }
    BOOL UpdateWindow() { return ::UpdateWindow(m_hWnd); }

    std::uintptr_t SetTimer(std::uintptr_t id, UINT milliseconds) {
        return ::SetTimer(m_hWnd, id, milliseconds, nullptr);
    }
    BOOL KillTimer(std::uintptr_t id) { return ::KillTimer(m_hWnd, id); }

    BOOL SetWindowContextHelpId(DWORD id) { return ::SetWindowContextHelpId(m_hWnd, id); }
    DWORD GetWindowContextHelpId() const { return ::GetWindowContextHelpId(m_hWnd); }

    HWND m_hWnd = nullptr;

private:
    BOOL ChangeStyle(int index, DWORD remove, DWORD add) {
        const auto before = static_cast<DWORD>(::GetWindowLongPtrW(m_hWnd, index));
        const DWORD after = (before & ~remove) | add;
        if (before == after) return FALSE;
        ::SetWindowLongPtrW(m_hWnd, index, after);
        return TRUE;
    }
};
