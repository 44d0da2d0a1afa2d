/*
 * Gives a system control its shared behaviour: its object is found through the window's record,
 * its font is kept, and both ways of painting go through PaintWithFont to the derived class's
 * Paint. What OnMessage does not know goes on to DefWindowProcW. The remaining methods serve
 * derived classes, which ask for colours, measure text and report to the window that Listener
 * names.
 */
#include "platform/window/Control.h"

#include "platform/window/Painting.h"
#include "platform/window/WindowRecord.h"

namespace {

// Ties EndPaint to BeginPaint, also when Paint throws. A copy would end the same painting twice.
struct PaintContext {
    explicit PaintContext(HWND painted) : window(painted) { BeginPaint(window, &paint); }
    ~PaintContext() { EndPaint(window, &paint); }
    PaintContext(const PaintContext&) = delete;
    PaintContext& operator=(const PaintContext&) = delete;

    const HWND window;
    PAINTSTRUCT paint;
};

}  // namespace

// The pointer is copied under the lock, so the caller's share keeps the object alive after the
// record has gone.
std::shared_ptr<Control> ControlOf(HWND window) {
    const LockedWindows windows;
    const WindowRecord* record = windows.Find(window);
    return record ? record->control : nullptr;
}

void SetControl(HWND window, std::shared_ptr<Control> control) {
    const LockedWindows windows;
    if (WindowRecord* record = windows.Find(window)) record->control = std::move(control);
}

LRESULT Control::OnMessage(UINT message, WPARAM wParam, LPARAM lParam) {
    switch (message) {
        case WM_SETFONT:
            font_ = reinterpret_cast<HFONT>(wParam);
            if (LOWORD(static_cast<WPARAM>(lParam))) InvalidateRect(window_, nullptr, TRUE);
            return 0;
        case WM_GETFONT: return reinterpret_cast<LRESULT>(font_);
        case WM_PAINT: {
            const PaintContext context(window_);
            PaintWithFont(context.paint.hdc);
            return 0;
        }
        case WM_PRINTCLIENT: PaintWithFont(reinterpret_cast<HDC>(wParam)); return 0;
        default: return DefWindowProcW(window_, message, wParam, lParam);
    }
}

void Control::PaintWithFont(HDC dc) {
    // Whatever Paint selects or sets is undone by the restore, which matters for WM_PRINTCLIENT,
    // where the context belongs to the sender.
    SaveDC(dc);
    SelectObject(dc, font_);
    Paint(dc);
    RestoreDC(dc, -1);
}

HBRUSH Control::AskColors(UINT message, HDC dc) const {
    const auto control = reinterpret_cast<LPARAM>(window_);
    const LRESULT answer = SendMessageW(Listener(), message, reinterpret_cast<WPARAM>(dc), control);
    // 0 also comes from handlers that know nothing of colours.
    return reinterpret_cast<HBRUSH>(
        answer != 0 ? answer : DefWindowProcW(window_, message, reinterpret_cast<WPARAM>(dc), control));
}

DWORD Control::Style() const {
    return static_cast<DWORD>(GetWindowLongPtrW(window_, GWL_STYLE));
}

std::wstring Control::Text() const {
    return TextOf(window_);
}

RECT Control::ClientRect() const {
    RECT client;
    GetClientRect(window_, &client);
    return client;
}

SIZE Control::Measure(const std::wstring& text) const {
    const HDC dc = GetDC(window_);
    SelectObject(dc, font_);
    SIZE size;
    GetTextExtentPoint32W(dc, text.c_str(), static_cast<int>(text.size()), &size);
    ReleaseDC(window_, dc);
    return size;
}

void Control::Repaint() const {
    InvalidateRect(window_, nullptr, TRUE);
}

LRESULT Control::NotifyCommand(WORD code) const {
    // The identifier goes into the low word and the code into the high one: 7 and 2 make
    // 0x00020007.
    return SendMessageW(Listener(), WM_COMMAND, MAKEWPARAM(GetDlgCtrlID(window_), code),
                        reinterpret_cast<LPARAM>(window_));
}

LRESULT Control::Notify(NMHDR& header, UINT code) const {
    // Fills the whole header, so callers may pass it uninitialised. Inside a larger structure it
    // must come first, because the listener gets only its address.
    header = {window_, static_cast<std::uintptr_t>(GetDlgCtrlID(window_)), code};
    return SendMessageW(Listener(), WM_NOTIFY, header.idFrom, reinterpret_cast<LPARAM>(&header));
}
