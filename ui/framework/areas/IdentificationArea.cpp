#include "ui/framework/areas/IdentificationArea.h"

#include <algorithm>

#include "platform/atl/DialogRows.h"
#include "platform/window/Resource.h"
#include "ui/framework/Bitmaps.h"

namespace {

enum Line : int { Line1 = 108, Line2 = 110, Line3 = 109 };  // from above

constexpr DialogControl MakeLine(int id, int y) {
    return {.id = id,
            .x = 25,
            .y = y,
            .width = 297,
            .height = 8,
            .style = SS_LEFT | SS_NOPREFIX | SS_ENDELLIPSIS};
}
constexpr DialogControl lines[] = {MakeLine(Line1, 7), MakeLine(Line2, 17), MakeLine(Line3, 27)};
constexpr DialogTemplate dialogs[] = {{.id = CIdentificationArea::IDD,
                                       .width = 351,
                                       .height = 43,
                                       .style = WS_CHILD | WS_VISIBLE,
                                       .controls = lines}};
const ModuleResources resources({.dialogs = dialogs});

constexpr int pictureMargin = 3;  // on all sides
constexpr int textMargin = 20;
constexpr int textTop = 10;
constexpr int lineGap = 4;

}  // namespace

HWND CIdentificationArea::Create(HWND parent) {
    CDialogImpl::Create(parent);
    RECT window;
    GetWindowRect(&window);
    height_ = window.bottom - window.top;
    for (Picture* picture : {&deviceImage_, &logo_}) {
        picture->control.Create(m_hWnd, {}, nullptr, WS_CHILD | WS_VISIBLE | SS_NOTIFY | SS_BITMAP);
    }
    ::SendMessageW(GetDlgItem(Line1), WM_SETFONT, reinterpret_cast<WPARAM>(titleFont_.get()), FALSE);
    toolTips_.Create(m_hWnd);
    toolTips_.Show();
    Arrange();
    return m_hWnd;
}

BOOL CIdentificationArea::ProcessWindowMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam,
                                               LRESULT& result, DWORD) {
    const MessageRouter route(this, window, message, wParam, lParam, result);
    return route.Message(WM_SIZE, &CIdentificationArea::OnSize) ||
           route.Message(WM_ERASEBKGND, &CIdentificationArea::OnEraseBackground) ||
           route.Message(WM_CTLCOLORSTATIC, &CIdentificationArea::OnColorOfText) || route.Reflect();
}

// --- what it shows ---

void CIdentificationArea::SetLine1(const std::wstring& text) {
    ::SetWindowTextW(GetDlgItem(Line1), text.c_str());
}
void CIdentificationArea::SetLine2(const std::wstring& text) {
    ::SetWindowTextW(GetDlgItem(Line2), text.c_str());
}
void CIdentificationArea::SetLine3(const std::wstring& text) {
    ::SetWindowTextW(GetDlgItem(Line3), text.c_str());
}

void CIdentificationArea::SetDeviceImage(HBITMAP bitmap) {
    if (bitmap) Show(deviceImage_, bitmap);
}
void CIdentificationArea::SetDeviceImageFromResource(int resourceId) {
    Show(deviceImage_, LoadBitmapResource(resourceId).get());
}
void CIdentificationArea::SetDeviceImageFromFile(const std::wstring& path) {
    Show(deviceImage_, LoadBitmapFile(path).get());
}
void CIdentificationArea::SetLogo(HBITMAP bitmap) {
    if (bitmap) Show(logo_, bitmap);
}
void CIdentificationArea::SetLogoFromResource(int resourceId) {
    Show(logo_, LoadBitmapResource(resourceId).get());
}
void CIdentificationArea::SetLogoFromFile(const std::wstring& path) {
    Show(logo_, LoadBitmapFile(path).get());
}

// A copy in the size that fits; nothing for no bitmap.
void CIdentificationArea::Show(Picture& picture, HBITMAP bitmap) {
    picture.size = GetFittingSize(bitmap, height_ - 2 * pictureMargin);
    GdiObjectPtr copy(
        static_cast<HBITMAP>(CopyImage(bitmap, IMAGE_BITMAP, picture.size.cx, picture.size.cy, 0)));
    picture.control.SetBitmap(copy.get());
    picture.bitmap = std::move(copy);  // the one before is the control's no more
    Arrange();
}

// --- how it looks ---

void CIdentificationArea::Arrange() {
    RECT client;
    GetClientRect(&client);
    const SIZE device = deviceImage_.size;
    const SIZE logo = logo_.size;
    deviceImage_.control.MoveWindow(pictureMargin, pictureMargin, device.cx, device.cy);
    logo_.control.MoveWindow(client.right - logo.cx - pictureMargin, pictureMargin, logo.cx, logo.cy);

    const int left = device.cx + textMargin;
    const int width = std::max<int>(client.right - logo.cx - textMargin - left, 0);
    int top = textTop;
    for (const int id : {Line1, Line2, Line3}) {
        CWindow line = GetDlgItem(id);
        RECT text;
        line.GetClientRect(&text);
        line.MoveWindow(left, top, width, text.bottom);
        top += text.bottom + lineGap;
    }
}

LRESULT CIdentificationArea::OnSize(UINT, WPARAM, LPARAM, BOOL&) {
    Arrange();
    return 0;
}

LRESULT CIdentificationArea::OnEraseBackground(UINT, WPARAM wParam, LPARAM, BOOL&) {
    RECT client;
    GetClientRect(&client);
    return FillRect(reinterpret_cast<HDC>(wParam), &client, GetStockObject(WHITE_BRUSH));
}

LRESULT CIdentificationArea::OnColorOfText(UINT, WPARAM, LPARAM, BOOL&) {
    return reinterpret_cast<LRESULT>(GetStockObject(WHITE_BRUSH));
}
