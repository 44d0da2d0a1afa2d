#pragma once

#include <algorithm>
#include <vector>

#include "platform/atl/Window.h"
#include "platform/window/Image.h"
#include "platform/window/StatusBarMessages.h"

inline constexpr int ATL_IDW_STATUS_BAR = 0xE801;

// A status bar whose panes have ids, from left to right. What names an id that no pane has does nothing.
class CMultiPaneStatusBarCtrl : public CWindow {
public:
    using CWindow::CWindow;

    HWND Create(HWND parent, LPCWSTR text = L"",
                DWORD style = WS_CHILD | WS_VISIBLE | WS_CLIPCHILDREN | WS_CLIPSIBLINGS,
                std::uintptr_t id = ATL_IDW_STATUS_BAR) {
        m_hWnd = CreateWindowExW(0, L"msctls_statusbar32", text, style, 0, 0, 0, 0, parent,
                                 reinterpret_cast<HMENU>(id), nullptr, nullptr);
        return m_hWnd;
    }

    void SetPanes(std::vector<int> ids) { ids_ = std::move(ids); }
    // Their right edges; -1 is the end of the bar.
    BOOL SetParts(const std::vector<int>& edges) {
        return SendMessage(SB_SETPARTS, edges.size(), reinterpret_cast<LPARAM>(edges.data())) != 0;
    }
    // The width between two panes.
    int GetGap() const {
        int borders[3] = {};
        SendMessage(SB_GETBORDERS, 0, reinterpret_cast<LPARAM>(borders));
        return borders[2];
    }

    BOOL SetPaneText(int id, LPCWSTR text) { return Set(SB_SETTEXTW, id, text); }
    BOOL SetPaneTipText(int id, LPCWSTR text) { return Set(SB_SETTIPTEXTW, id, text); }
    BOOL SetPaneIcon(int id, HICON icon) { return Set(SB_SETICON, id, icon); }  // null: none

private:
    template <class Value>
    BOOL Set(UINT message, int id, Value value) {
        const auto pane = std::find(ids_.begin(), ids_.end(), id);
        if (pane == ids_.end()) return FALSE;
        SendMessage(message, static_cast<WPARAM>(pane - ids_.begin()), reinterpret_cast<LPARAM>(value));
        return IsWindow();
    }

    std::vector<int> ids_;
};
