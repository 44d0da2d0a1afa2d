#include "ui/framework/views/ConsistencyView.h"

#include "platform/atl/Static.h"
#include "platform/window/ProgressBarMessages.h"

void CConsistencyView::SetStatusText(const std::wstring& text) {
    status_.SetWindowText(text.c_str());
}

void CConsistencyView::SetProgress(int percent) {
    progress_.SendMessage(PBM_SETPOS, static_cast<WPARAM>(percent));
}

BOOL CConsistencyView::ProcessWindowMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam,
                                            LRESULT& result, DWORD map) {
    const MessageRouter route(this, window, message, wParam, lParam, result);
    return route.Message(WM_SIZE, &CConsistencyView::OnSize) ||
           CApplicationViewBase::ProcessWindowMessage(window, message, wParam, lParam, result, map);
}

void CConsistencyView::OnInitDialog(LPARAM) {
    progress_ = CreateWindowExW(0, L"msctls_progress32", nullptr, WS_CHILD | WS_VISIBLE, 0, 0, 0, 0, m_hWnd,
                                nullptr, nullptr, nullptr);
    CStatic status;
    status.Create(m_hWnd, {}, nullptr, WS_CHILD | WS_VISIBLE | SS_NOPREFIX);
    status.SendMessage(WM_SETFONT, reinterpret_cast<WPARAM>(GetStockObject(DEFAULT_GUI_FONT)));
    status_ = status;
    Arrange();
}

LRESULT CConsistencyView::OnSize(UINT, WPARAM, LPARAM, BOOL& handled) {
    handled = FALSE;
    Arrange();
    return 0;
}

// The bar in the middle, the text above it.
void CConsistencyView::Arrange() {
    constexpr int margin = 20;
    constexpr int height = 20;
    RECT client;
    GetClientRect(&client);
    const int top = (client.bottom - height) / 2;
    progress_.MoveWindow({margin, top, client.right - margin, top + height});
    status_.MoveWindow({margin, top - height, client.right - margin, top});
}
