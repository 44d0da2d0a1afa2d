#include "platform/atl/ScrollImpl.h"

#include <algorithm>

#include "platform/window/DialogTemplate.h"
#include "platform/window/ScrollBar.h"
#include "platform/window/SystemValues.h"

namespace {

constexpr int lineOfText = DialogUnitsToY(8);

constexpr int LineOf(int total) {
    return std::max(total / 100, 1);
}
constexpr int PageOf(int total) {
    return std::max(total / 10, 1);
}

}  // namespace

void CScrollImpl::SetScrollSize(int width, int height) {
    SetScrollOffset(0, 0);
    total_ = {width, height};
    FitBars();
}

void CScrollImpl::SetScrollOffset(int x, int y) {
    const SIZE visible = Visible();
    const POINT before = offset_;
    offset_.x = std::clamp(x, 0, std::max(total_.cx - visible.cx, 0));
    offset_.y = std::clamp(y, 0, std::max(total_.cy - visible.cy, 0));
    if (offset_.x == before.x && offset_.y == before.y) return;
    SetScrollPos(window_, SB_HORZ, offset_.x, TRUE);
    SetScrollPos(window_, SB_VERT, offset_.y, TRUE);
    ScrollWindowEx(window_, before.x - offset_.x, before.y - offset_.y, nullptr, nullptr, nullptr, nullptr,
                   SW_SCROLLCHILDREN);
}

// How much of the content the window shows when it has the scroll bars that it needs. A bar may make the
// other one necessary.
SIZE CScrollImpl::Visible() const {
    const int barWidth = GetSystemMetrics(SM_CXVSCROLL);
    const int barHeight = GetSystemMetrics(SM_CYHSCROLL);
    RECT client;
    window_.GetClientRect(&client);
    const DWORD style = window_.GetStyle();
    const int width = client.right + (style & WS_VSCROLL ? barWidth : 0);
    const int height = client.bottom + (style & WS_HSCROLL ? barHeight : 0);
    bool down = total_.cy > height;
    const bool across = total_.cx > width - (down ? barWidth : 0);
    down = total_.cy > height - (across ? barHeight : 0);
    return {std::max(width - (down ? barWidth : 0), 0), std::max(height - (across ? barHeight : 0), 0)};
}

// Showing or hiding a bar changes the client area, which leads back here.
void CScrollImpl::FitBars() {
    FitScrollBar(window_, SB_HORZ, total_.cx, Visible().cx, offset_.x);
    FitScrollBar(window_, SB_VERT, total_.cy, Visible().cy, offset_.y);
    SetScrollOffset(offset_.x, offset_.y);
}

void CScrollImpl::Scroll(int bar, int code) {
    const int total = bar == SB_HORZ ? total_.cx : total_.cy;
    const int offset = bar == SB_HORZ ? offset_.x : offset_.y;
    const int target = code == SB_PAGEUP     ? offset - PageOf(total)
                       : code == SB_PAGEDOWN ? offset + PageOf(total)
                                             : PositionAfterScroll(window_, bar, code, LineOf(total));
    if (bar == SB_HORZ)
        SetScrollOffset(target, offset_.y);
    else
        SetScrollOffset(offset_.x, target);
}

// By lines of text, however long the content is.
bool CScrollImpl::ScrollByWheel(int bar, int lines) {
    if (!(window_.GetStyle() & (bar == SB_HORZ ? WS_HSCROLL : WS_VSCROLL))) return false;
    const int way = lines * lineOfText;
    SetScrollOffset(offset_.x + (bar == SB_HORZ ? way : 0), offset_.y + (bar == SB_VERT ? way : 0));
    return true;
}

BOOL CScrollImpl::ProcessWindowMessage(HWND, UINT message, WPARAM wParam, LPARAM lParam, LRESULT& result,
                                       DWORD) {
    struct Command {
        int bar;
        int code;
    };
    static constexpr Command commands[] = {
        {SB_VERT, SB_LINEUP},   {SB_VERT, SB_LINEDOWN},  {SB_VERT, SB_PAGEUP},   {SB_VERT, SB_PAGEDOWN},
        {SB_VERT, SB_TOP},      {SB_VERT, SB_BOTTOM},    {SB_HORZ, SB_LINELEFT}, {SB_HORZ, SB_LINERIGHT},
        {SB_HORZ, SB_PAGELEFT}, {SB_HORZ, SB_PAGERIGHT}, {SB_HORZ, SB_LEFT},     {SB_HORZ, SB_RIGHT},
    };
    result = 0;
    switch (message) {
        case WM_HSCROLL:
        case WM_VSCROLL:
            if (lParam != 0) return FALSE;  // of a control
            Scroll(message == WM_HSCROLL ? SB_HORZ : SB_VERT, LOWORD(wParam));
            return TRUE;
        case WM_MOUSEWHEEL:
            return ScrollByWheel(SB_VERT, LinesOfWheel(wParam)) ||
                   ScrollByWheel(SB_HORZ, LinesOfWheel(wParam));
        case WM_MOUSEHWHEEL: return ScrollByWheel(SB_HORZ, -LinesOfWheel(wParam));
        case WM_COMMAND: {
            const WORD id = LOWORD(wParam);
            if (id < ID_SCROLL_UP || id > ID_SCROLL_ALL_RIGHT) return FALSE;
            const Command& command = commands[id - ID_SCROLL_UP];
            Scroll(command.bar, command.code);
            return TRUE;
        }
        case WM_SIZE: FitBars(); return FALSE;
        default: return FALSE;
    }
}
