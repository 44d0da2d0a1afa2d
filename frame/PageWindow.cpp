#include "frame/PageWindow.h"

#include <algorithm>
#include <utility>

#include "interfaces/UserInterface.h"
#include "platform/com/ComError.h"

namespace {

// With little empty room around the page.
constexpr std::pair<std::wstring_view, SIZE> firstSizes[] = {{harnothProgId, {680, 700}},
                                                             {pemrithProgId, {680, 700}},
                                                             {simbrelProgId, {680, 680}},
                                                             {dravikProgId, {760, 740}}};
constexpr SIZE otherSize{980, 740};
constexpr POINT smallestSize{420, 320};

}  // namespace

PageWindow::~PageWindow() {
    DestroyWindow();
}

IDtmActiveXControlPtr PageWindow::CreateControl(const std::wstring& progId, const std::wstring& title) {
    const auto* const known =
        std::ranges::find(firstSizes, std::wstring_view(progId), &std::pair<std::wstring_view, SIZE>::first);
    const SIZE size = known != std::end(firstSizes) ? known->second : otherSize;
    const RECT place{CW_USEDEFAULT, CW_USEDEFAULT, CW_USEDEFAULT + size.cx, CW_USEDEFAULT + size.cy};
    Create(nullptr, place, title.c_str(), WS_CAPTION | WS_SYSMENU | WS_THICKFRAME | WS_CLIPCHILDREN);
    RECT client{};
    GetClientRect(&client);
    if (!page_.Create(m_hWnd, client)) _com_raise_error(E_FAIL);
    _com_util_CheckError(page_.CreateControl(progId.c_str()));
    IDtmActiveXControlPtr control;
    _com_util_CheckError(page_.QueryControl(&control));
    return control;
}

BOOL PageWindow::ProcessWindowMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam,
                                      LRESULT& result, DWORD) {
    const MessageRouter route(this, window, message, wParam, lParam, result);
    return route.Message(WM_SIZE, &PageWindow::OnSize) ||
           route.Message(WM_SETFOCUS, &PageWindow::OnSetFocus) ||
           route.Message(WM_GETMINMAXINFO, &PageWindow::OnSmallestSize) ||
           route.Message(WM_CLOSE, &PageWindow::OnClose);
}

LRESULT PageWindow::OnSize(UINT, WPARAM, LPARAM, BOOL&) {
    RECT client;
    GetClientRect(&client);
    page_.MoveWindow(client);
    return 0;
}

LRESULT PageWindow::OnSetFocus(UINT, WPARAM, LPARAM, BOOL&) {
    page_.SetFocus();
    return 0;
}

LRESULT PageWindow::OnSmallestSize(UINT, WPARAM, LPARAM lParam, BOOL&) {
    reinterpret_cast<MINMAXINFO*>(lParam)->ptMinTrackSize = smallestSize;
    return 0;
}

LRESULT PageWindow::OnClose(UINT, WPARAM, LPARAM, BOOL&) {
    // The page may take a while to answer, and a person be impatient.
    if (std::exchange(isClosing_, true)) return 0;
    close_();
    isClosing_ = false;
    return 0;
}
