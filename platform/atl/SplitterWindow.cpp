#include "platform/atl/SplitterWindow.h"

#include <algorithm>
#include <cmath>

#include "platform/window/Gdi.h"
#include "platform/window/SystemValues.h"

namespace {

int BarWidth() {
    return GetSystemMetrics(SM_CXSIZEFRAME) + 2 * GetSystemMetrics(SM_CXEDGE);
}

// The farthest place of the bar.
int LastPosition(const RECT& client) {
    return std::max<int>(client.right - BarWidth(), 0);
}

}  // namespace

BOOL CSplitterWindow::ProcessWindowMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam,
                                           LRESULT& result, DWORD) {
    const MessageRouter route(this, window, message, wParam, lParam, result);
    return route.Message(WM_CREATE, &CSplitterWindow::OnCreate) ||
           route.Message(WM_SETTINGCHANGE, &CSplitterWindow::OnSettingChange) ||
           route.Message(WM_SIZE, &CSplitterWindow::OnSize) ||
           route.Message(WM_ERASEBKGND, &CSplitterWindow::OnEraseBackground) ||
           route.Message(WM_SETCURSOR, &CSplitterWindow::OnSetCursor) ||
           route.Messages(WM_MOUSEFIRST, WM_MOUSELAST, &CSplitterWindow::OnMouse) ||
           route.Message(WM_CAPTURECHANGED, &CSplitterWindow::OnCaptureChanged) ||
           route.Message(WM_CTLCOLORSTATIC, &CSplitterWindow::OnOutlineColor) ||
           ForwardNotification(window, message, wParam, lParam, result);
}

void CSplitterWindow::SetSplitterPane(int pane, HWND window) {
    panes_[pane] = window;
    if (singlePane_ != SPLIT_PANE_NONE && singlePane_ != pane) ::ShowWindow(window, SW_HIDE);
    Arrange();
}

void CSplitterWindow::SetSplitterPos(int position) {
    wanted_ = position;
    share_.reset();
    Arrange();
}

void CSplitterWindow::SetSinglePaneMode(int pane) {
    singlePane_ = pane;
    for (const int each : {SPLIT_PANE_LEFT, SPLIT_PANE_RIGHT}) {
        ::ShowWindow(panes_[each], pane == SPLIT_PANE_NONE || pane == each ? SW_SHOW : SW_HIDE);
    }
    Arrange();
}

RECT CSplitterWindow::ClientRect() const {
    RECT client;
    GetClientRect(&client);
    return client;
}

bool CSplitterWindow::IsOverBar(int x) const {
    return singlePane_ == SPLIT_PANE_NONE && x >= position_ && x < position_ + BarWidth();
}

void CSplitterWindow::Arrange() {
    const RECT client = ClientRect();
    if (client.right <= 0) return;
    const int last = LastPosition(client);
    if (!share_)
        share_ = static_cast<double>(wanted_ < 0 ? last / 2 : std::min(wanted_, last)) / client.right;
    position_ = std::min(static_cast<int>(std::lround(*share_ * client.right)), last);

    if (singlePane_ != SPLIT_PANE_NONE) {
        CWindow(panes_[singlePane_]).MoveWindow(client);
        return;
    }
    CWindow(panes_[SPLIT_PANE_LEFT]).MoveWindow(0, 0, position_, client.bottom);
    const int right = std::min<int>(position_ + BarWidth(), client.right);
    CWindow(panes_[SPLIT_PANE_RIGHT]).MoveWindow(right, 0, client.right - right, client.bottom);
    Invalidate();
}

LRESULT CSplitterWindow::OnCreate(UINT message, WPARAM wParam, LPARAM lParam, BOOL& handled) {
    return OnSettingChange(message, wParam, lParam, handled);
}

LRESULT CSplitterWindow::OnSettingChange(UINT, WPARAM, LPARAM, BOOL& handled) {
    BOOL fullDrag = TRUE;
    SystemParametersInfoW(SPI_GETDRAGFULLWINDOWS, 0, &fullDrag, 0);
    fullDrag_ = fullDrag != FALSE;
    handled = FALSE;
    return 0;
}

LRESULT CSplitterWindow::OnSize(UINT, WPARAM, LPARAM, BOOL&) {
    Arrange();
    return 0;
}

LRESULT CSplitterWindow::OnEraseBackground(UINT, WPARAM wParam, LPARAM, BOOL&) {
    const RECT client = ClientRect();
    return FillRect(reinterpret_cast<HDC>(wParam), &client, GetSysColorBrush(COLOR_BTNFACE));
}

LRESULT CSplitterWindow::OnSetCursor(UINT, WPARAM wParam, LPARAM, BOOL& handled) {
    POINT point;
    GetCursorPos(&point);
    ScreenToClient(&point);
    handled = reinterpret_cast<HWND>(wParam) == m_hWnd && IsOverBar(point.x);
    if (handled) SetCursor(LoadCursorW(nullptr, IDC_SIZEWE));
    return handled;
}

LRESULT CSplitterWindow::OnMouse(UINT message, WPARAM wParam, LPARAM lParam, BOOL& handled) {
    const int x = GET_X_LPARAM(lParam);
    if (!drag_) {
        handled = message == WM_LBUTTONDOWN && IsOverBar(x);
        if (handled) BeginDrag(x);
        return 0;
    }
    // The release may have been lost, and then this message tells of another place.
    if (wParam & MK_LBUTTON || message == WM_LBUTTONUP) DragTo(x);
    if (!(wParam & MK_LBUTTON)) EndDrag();
    return 0;
}

LRESULT CSplitterWindow::OnCaptureChanged(UINT, WPARAM, LPARAM, BOOL&) {
    DropOutline();
    return 0;
}

LRESULT CSplitterWindow::OnOutlineColor(UINT, WPARAM, LPARAM lParam, BOOL& handled) {
    handled = drag_ && drag_->outline == reinterpret_cast<HWND>(lParam);
    return handled ? reinterpret_cast<LRESULT>(GetSysColorBrush(COLOR_BTNSHADOW)) : 0;
}

void CSplitterWindow::BeginDrag(int x) {
    SetCapture(m_hWnd);
    drag_ = Drag{.grip = x - position_, .position = position_};
    if (fullDrag_) return;
    drag_->outline = CreateWindowExW(0, L"STATIC", nullptr, WS_CHILD | WS_VISIBLE, position_, 0, BarWidth(),
                                     ClientRect().bottom, m_hWnd, nullptr, nullptr, nullptr);
}

void CSplitterWindow::DragTo(int x) {
    const int position = std::clamp(x - drag_->grip, 0, LastPosition(ClientRect()));
    if (position == drag_->position) return;
    drag_->position = position;
    if (!drag_->outline) {
        SetSplitterPos(position);
    } else {
        ::SetWindowPos(drag_->outline, nullptr, position, 0, 0, 0,
                       SWP_NOSIZE | SWP_NOZORDER | SWP_NOACTIVATE);
    }
}

void CSplitterWindow::EndDrag() {
    const int position = drag_->position;
    DropOutline();
    ReleaseCapture();
    if (position != position_) SetSplitterPos(position);
}

void CSplitterWindow::DropOutline() {
    const HWND outline = drag_ ? drag_->outline : nullptr;
    drag_.reset();
    ::DestroyWindow(outline);
}
