#include "ui/framework/controls/StaticControl.h"

#include "ui/framework/controls/BoldFont.h"

namespace {

struct Color {
    int red;
    int green;
    int blue;
};

constexpr Color leftColor{32, 151, 64};
constexpr Color rightColor{140, 200, 90};

void FillWithGradient(HDC dc, const RECT& rect) {
    constexpr int bands = 255;
    const int width = rect.right - rect.left;
    for (int i = 0; i < bands; ++i) {
        const auto mix = [i](int from, int to) { return from + (to - from) * i / bands; };
        const GdiObjectPtr brush(
            CreateSolidBrush(RGB(mix(leftColor.red, rightColor.red), mix(leftColor.green, rightColor.green),
                                 mix(leftColor.blue, rightColor.blue))));
        const RECT band{rect.left + width * i / bands, rect.top, rect.left + width * (i + 1) / bands,
                        rect.bottom};
        FillRect(dc, &band, brush.get());
    }
}

}  // namespace

void CFdtStaticControl::Create() {
    CreateRow([this](HWND parent, const RECT& place) {
        return CWindowImpl::Create(parent, place, nullptr, WS_CHILD | WS_VISIBLE | WS_CLIPSIBLINGS);
    });
}

BOOL CFdtStaticControl::ProcessWindowMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam,
                                             LRESULT& result, DWORD) {
    const MessageRouter route(this, window, message, wParam, lParam, result);
    return route.Message(WM_PAINT, &CFdtStaticControl::OnPaint);
}

LRESULT CFdtStaticControl::OnPaint(UINT, WPARAM, LPARAM, BOOL&) {
    constexpr int indent = 10;
    const GdiObjectPtr font = MakeBoldFont();
    PAINTSTRUCT paint;
    const HDC dc = BeginPaint(m_hWnd, &paint);
    RECT client;
    GetClientRect(&client);
    FillWithGradient(dc, client);
    SetTextColor(dc, GetSysColor(COLOR_CAPTIONTEXT));
    SetBkMode(dc, TRANSPARENT);
    const HGDIOBJ before = SelectObject(dc, font.get());
    client.left += indent;
    DrawTextW(dc, GetWindowText().c_str(), -1, &client, DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX);
    SelectObject(dc, before);
    EndPaint(m_hWnd, &paint);
    return 0;
}
