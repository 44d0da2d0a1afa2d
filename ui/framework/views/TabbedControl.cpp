#include "ui/framework/views/TabbedControl.h"

#include "platform/window/DialogKeys.h"
#include "platform/window/TabControlMessages.h"

BOOL CTabbedControl::ProcessWindowMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam,
                                          LRESULT& result, DWORD) {
    const MessageRouter route(this, window, message, wParam, lParam, result);
    return route.Message(WM_CREATE, &CTabbedControl::OnCreate) ||
           route.Message(WM_WINDOWPOSCHANGED, &CTabbedControl::OnPlaced) ||
           route.ReflectedNotifyCode(TCN_SELCHANGE, &CTabbedControl::OnTabChosen);
}

// The texts run along the tabs.
LRESULT CTabbedControl::OnCreate(UINT message, WPARAM wParam, LPARAM lParam, BOOL&) {
    LOGFONTW font;
    GetObjectW(GetStockObject(DEFAULT_GUI_FONT), sizeof font, &font);
    const DWORD style = GetStyle();
    if (style & TCS_VERTICAL) font.lfEscapement = font.lfOrientation = style & TCS_RIGHT ? 2700 : 900;
    font_.reset(CreateFontIndirectW(&font));
    const LRESULT result = DefWindowProc(message, wParam, lParam);
    SendMessage(WM_SETFONT, reinterpret_cast<WPARAM>(font_.get()));
    return result;
}

LRESULT CTabbedControl::OnPlaced(UINT, WPARAM, LPARAM, BOOL& handled) {
    handled = FALSE;
    PlacePage();
    return 0;
}

// --- the pages ---

bool CTabbedControl::AddPage(const std::wstring& label, WindowPtr<IApplicationView> page, bool select) {
    ::EnableWindow(page->GetWindowHandle(), FALSE);
    ::ShowWindow(page->GetWindowHandle(), SW_HIDE);
    const TCITEMW tab{.mask = TCIF_TEXT, .pszText = label.c_str()};
    const auto index = static_cast<int>(
        SendMessage(TCM_INSERTITEMW, static_cast<WPARAM>(GetPageCount()), reinterpret_cast<LPARAM>(&tab)));
    if (index != GetPageCount()) return false;
    pages_.push_back(std::move(page));
    if (select || index == 0) SelectPage(index);
    return true;
}

IApplicationView* CTabbedControl::GetPage(int index) const {
    return index >= 0 && index < GetPageCount() ? pages_[static_cast<std::size_t>(index)].get() : nullptr;
}

void CTabbedControl::SelectPage(int index) {
    IApplicationView* const shown = GetPage(index);
    if (!shown || index == current_) return;
    bool hadFocus = false;
    if (IApplicationView* const hidden = GetCurrentPage()) {
        const HWND page = hidden->GetWindowHandle();
        hadFocus = ::IsChild(page, GetFocus());
        ::EnableWindow(page, FALSE);
        ::ShowWindow(page, SW_HIDE);
    }
    current_ = index;
    SendMessage(TCM_SETCURSEL, static_cast<WPARAM>(index));
    PlacePage();
    if (!hadFocus) return;
    const HWND first = GetNextDlgTabItem(shown->GetWindowHandle(), nullptr, FALSE);
    ::SetFocus(first ? first : m_hWnd);
}

// Over the strip, which fills the whole view.
void CTabbedControl::PlacePage() {
    IApplicationView* const page = GetCurrentPage();
    if (!page) return;
    const RECT place = GetPageRect();
    ::EnableWindow(page->GetWindowHandle(), TRUE);
    ::SetWindowPos(page->GetWindowHandle(), m_hWnd, place.left, place.top, place.right - place.left,
                   place.bottom - place.top, SWP_SHOWWINDOW | SWP_NOACTIVATE);
}

RECT CTabbedControl::GetPageRect() const {
    constexpr int margin = 3;
    constexpr int stripMargin = 5;
    RECT place;
    GetClientRect(&place);
    if (place.right <= 0 || place.bottom <= 0) return place;
    RECT tab;
    SendMessage(TCM_GETITEMRECT, 0, reinterpret_cast<LPARAM>(&tab));
    const auto rows = static_cast<int>(SendMessage(TCM_GETROWCOUNT));
    const int stripHeight = (tab.bottom - tab.top) * rows + stripMargin;
    const int stripWidth = (tab.right - tab.left) * rows + stripMargin;

    const DWORD style = GetStyle();
    const bool isVertical = (style & TCS_VERTICAL) != 0;
    const bool isFarSide = (style & TCS_RIGHT) != 0;  // TCS_BOTTOM, too
    return {isVertical && !isFarSide ? stripWidth : margin, !isVertical && !isFarSide ? stripHeight : margin,
            place.right - (isVertical && isFarSide ? stripWidth : margin),
            place.bottom - (!isVertical && isFarSide ? stripHeight : margin)};
}

LRESULT CTabbedControl::OnTabChosen(int, NMHDR*, BOOL&) {
    IApplicationView* const hidden = GetCurrentPage();
    SelectPage(static_cast<int>(SendMessage(TCM_GETCURSEL)));
    handler_.OnTabChanged(GetCurrentPage(), hidden);  // afterwards the view may have ended
    return 0;
}
