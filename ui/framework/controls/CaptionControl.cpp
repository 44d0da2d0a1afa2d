#include "ui/framework/controls/CaptionControl.h"

#include <algorithm>

#include "platform/window/StaticMessages.h"
#include "ui/framework/controls/BoldFont.h"

// --- the line ---

BOOL CSeparator::ProcessWindowMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam,
                                      LRESULT& result, DWORD) {
    const MessageRouter route(this, window, message, wParam, lParam, result);
    return route.Message(WM_PAINT, &CSeparator::OnPaint);
}

LRESULT CSeparator::OnPaint(UINT, WPARAM, LPARAM, BOOL&) {
    constexpr int margin = 2;
    PAINTSTRUCT paint;
    const HDC dc = BeginPaint(m_hWnd, &paint);
    RECT client;
    GetClientRect(&client);
    FillRect(dc, &client, GetSysColorBrush(COLOR_BTNFACE));
    const int y = (client.bottom - 1) / 2;
    const RECT dark{margin, y, client.right - margin, y + 1};
    const RECT light{margin, y + 1, client.right - margin, y + 2};
    FillRect(dc, &dark, GetSysColorBrush(COLOR_BTNSHADOW));
    FillRect(dc, &light, GetSysColorBrush(COLOR_BTNHIGHLIGHT));
    EndPaint(m_hWnd, &paint);
    return 0;
}

// --- the control ---

void CFdtCaptionControl::Create() {
    control_ = AddText({0, 0, kind_.controlWidth, kind_.controlHeight}, {}, SS_ENDELLIPSIS);
    font_ = MakeBoldFont();
    SendMessageW(control_, WM_SETFONT, reinterpret_cast<WPARAM>(font_.get()), TRUE);
    separator_.Create(control_, {}, nullptr, WS_CHILD | WS_VISIBLE);
    PlaceSeparator();
}

void CFdtCaptionControl::SetLabel(const std::wstring& text) {
    CFdtControlBase::SetLabel(text);
    PlaceSeparator();
}

void CFdtCaptionControl::SetColumnWidth(int width) {
    CFdtControlBase::SetColumnWidth(width);
    PlaceSeparator();
}

void CFdtCaptionControl::PlaceSeparator() {
    RECT place;
    GetClientRect(control_, &place);
    if (columnWidth_ > 0) place.right = columnWidth_;
    const std::wstring text = CWindow(control_).GetWindowText();
    if (!text.empty()) place.left = MeasureText(text + L" ", font_.get()).cx;
    place.right = std::max(place.left, place.right);
    separator_.MoveWindow(place);
}
