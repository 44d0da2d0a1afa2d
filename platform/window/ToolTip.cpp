#include "platform/window/ToolTip.h"

#include <algorithm>
#include <utility>

#include "platform/window/Input.h"
#include "platform/window/Rect.h"
#include "platform/window/Theme.h"
#include "platform/window/ToolTipMessages.h"

namespace {

constexpr UINT restTime = 500;     // until a tip appears
constexpr UINT watchTime = 100;    // how often a shown one looks for the mouse
constexpr DWORD showTime = 10000;  // after which it goes
constexpr int marginX = 6;
constexpr int marginY = 3;
constexpr int belowMouse = 20;

}  // namespace

LRESULT ToolTip::OnMessage(UINT message, WPARAM wParam, LPARAM lParam) {
    switch (message) {
        case WM_NCCREATE:
            SetWindowLongPtrW(window_, GWL_STYLE, static_cast<std::intptr_t>((Style() & 0xFFFF) | WS_POPUP));
            SetWindowLongPtrW(window_, GWL_EXSTYLE, WS_EX_NOACTIVATE | WS_EX_TOOLWINDOW);
            break;
        case WM_NCHITTEST: return HTTRANSPARENT;

        case TTM_ADDTOOLW:
        case TTM_DELTOOLW: {
            const auto& info = *reinterpret_cast<const TTTOOLINFOW*>(lParam);
            const auto tool = reinterpret_cast<HWND>(info.uId);
            if (tool == tool_) Hide();
            if (message == TTM_DELTOOLW) return static_cast<LRESULT>(tools_.erase(tool));
            const bool asksForText = info.lpszText == LPSTR_TEXTCALLBACKW;
            tools_[tool] = {info.hwnd, asksForText, asksForText || !info.lpszText ? L"" : info.lpszText};
            return TRUE;
        }
        case TTM_ACTIVATE:
            active_ = wParam != FALSE;
            if (!active_) Hide();
            return 0;
        case TTM_SETMAXTIPWIDTH: return std::exchange(widest_, static_cast<int>(lParam));
        case TTM_POP: Hide(); return 0;
        case TTM_RELAYEVENT: Relay(*reinterpret_cast<const MSG*>(lParam)); return 0;
        default: break;
    }
    return Control::OnMessage(message, wParam, lParam);
}

// A click ends the tip until the mouse has left the tool.
void ToolTip::Relay(const MSG& message) {
    if (message.message < WM_MOUSEFIRST || message.message > WM_MOUSELAST) return;
    if (message.message != WM_MOUSEMOVE) {
        ShowWindow(window_, SW_HIDE);
        if (tool_) timer_.Start(watchTime, [this] { Watch(); });
        return;
    }
    const HWND tool = tools_.contains(message.hwnd) ? message.hwnd : nullptr;
    if (tool != tool_) RestOn(tool);
}

void ToolTip::RestOn(HWND tool) {
    Hide();
    tool_ = tool;
    if (tool && active_) timer_.Start(restTime, [this] { Appear(); });
}

void ToolTip::Appear() {
    shownSince_ = WindowTime();
    timer_.Start(watchTime, [this] { Watch(); });
    text_ = TextOf(tool_);
    if (text_.empty() || !IsWindowVisible(tool_)) return;
    SetWindowTextW(window_, text_.c_str());  // so that others can read it, too
    const HDC dc = GetDC(window_);
    SelectObject(dc, font_);
    const SIZE text = SizeOfText(dc);
    ReleaseDC(window_, dc);

    POINT mouse;
    RECT screen;
    GetCursorPos(&mouse);
    SystemParametersInfoW(SPI_GETWORKAREA, 0, &screen, 0);
    const int width = text.cx + 2 * marginX;
    const int height = text.cy + 2 * marginY;
    const int left = std::max<int>(std::min<int>(mouse.x, screen.right - width), screen.left);
    const int below = mouse.y + belowMouse;
    const int top = below + height <= screen.bottom ? below : mouse.y - height - marginY;
    SetWindowPos(window_, HWND_TOP, left, top, width, height, SWP_NOACTIVATE);
    ShowWindow(window_, SW_SHOWNOACTIVATE);
    Repaint();
}

// Nobody tells when the mouse leaves the program's windows, also after a tip that was hidden or had no text.
void ToolTip::Watch() {
    POINT mouse;
    GetCursorPos(&mouse);
    RECT place;
    GetWindowRect(tool_, &place);
    if (!IsWindowVisible(tool_) || !PtInRect(&place, mouse)) {
        Hide();
    } else if (WindowTime() - shownSince_ >= showTime) {
        ShowWindow(window_, SW_HIDE);
    }
}

void ToolTip::Hide() {
    timer_.Stop();
    tool_ = nullptr;
    ShowWindow(window_, SW_HIDE);
}

std::wstring ToolTip::TextOf(HWND tool) const {
    const auto found = tools_.find(tool);
    if (found == tools_.end()) return {};
    if (!found->second.asksForText) return found->second.text;
    NMTTDISPINFOW request;
    request.hdr = {window_, reinterpret_cast<std::uintptr_t>(tool), TTN_GETDISPINFOW};
    SendMessageW(found->second.owner, WM_NOTIFY, request.hdr.idFrom, reinterpret_cast<LPARAM>(&request));
    return request.lpszText ? request.lpszText : L"";
}

SIZE ToolTip::SizeOfText(HDC dc) const {
    RECT rect{0, 0, widest_ > 0 ? widest_ : 10000, 0};
    DrawTextW(dc, text_.c_str(), -1, &rect, DT_CALCRECT | DT_NOPREFIX | DT_WORDBREAK);
    return {rect.right - rect.left, rect.bottom - rect.top};
}

void ToolTip::Paint(HDC dc) {
    RECT rect = ClientRect();
    const HGDIOBJ pen = SelectObject(dc, CreatePen(PS_SOLID, 1, frameColor));
    const HGDIOBJ brush = SelectObject(dc, GetSysColorBrush(COLOR_WINDOW));
    const int corner = Style() & TTS_BALLOON ? 6 : 0;
    RoundRect(dc, rect.left, rect.top, rect.right, rect.bottom, corner, corner);
    DeleteObject(SelectObject(dc, pen));
    SelectObject(dc, brush);
    SetBkMode(dc, TRANSPARENT);
    SetTextColor(dc, GetSysColor(COLOR_WINDOWTEXT));
    InflateRect(&rect, -marginX, -marginY);
    DrawTextW(dc, text_.c_str(), -1, &rect, DT_NOPREFIX | DT_WORDBREAK | DT_NOCLIP);
}
