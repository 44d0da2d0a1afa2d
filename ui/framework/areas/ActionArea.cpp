#include "ui/framework/areas/ActionArea.h"

#include <algorithm>
#include <ranges>

#include "platform/window/ButtonMessages.h"
#include "platform/window/Resource.h"
#include "ui/framework/Bitmaps.h"
#include "ui/framework/UIEvents.h"
#include "ui/framework/areas/HelpRequest.h"

namespace {

constexpr DialogTemplate dialogs[] = {{.id = CActionArea::IDD,
                                       .width = 249,
                                       .height = 28,
                                       .style = WS_CHILD | WS_VISIBLE,
                                       .exStyle = WS_EX_CONTROLPARENT}};
const ModuleResources resources({.dialogs = dialogs});

constexpr RECT buttonPlace{0, 0, 100, 28};
constexpr int gap = 10;  // left of a button that stands left, right of one that stands right
constexpr POINT logoCorner{10, 10};
constexpr int logoToButtons = 13;  // from the logo's width, beside the gap
constexpr int logoTextMargin = 3;

}  // namespace

HWND CActionArea::Create(HWND parent) {
    CDialogImpl::Create(parent);
    RECT window;
    GetWindowRect(&window);
    height_ = window.bottom - window.top;
    return m_hWnd;
}

BOOL CActionArea::ProcessWindowMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam,
                                       LRESULT& result, DWORD) {
    const MessageRouter route(this, window, message, wParam, lParam, result);
    return route.Message(WM_SIZE, &CActionArea::OnSize) || route.Message(WM_PAINT, &CActionArea::OnPaint) ||
           route.Message(WM_HELP, &CActionArea::OnHelp) ||
           route.CommandCode(BN_CLICKED, &CActionArea::OnClick);
}

// --- the buttons ---

bool CActionArea::AddAction(LONG actionId, const std::wstring& text, bool leftAligned) {
    return AddActionAt(actionId, text, leftAligned, buttonPlace);
}

bool CActionArea::AddActionAt(LONG actionId, const std::wstring& text, bool leftAligned, const RECT& place) {
    if (Find(actionId)) return false;
    auto button = std::make_unique<CAtlButtonBase>();
    button->Create(m_hWnd, place, nullptr,
                   WS_CHILD | WS_VISIBLE | WS_CLIPSIBLINGS | WS_CLIPCHILDREN | WS_TABSTOP);
    button->SendMessage(WM_SETFONT, reinterpret_cast<WPARAM>(GetStockObject(DEFAULT_GUI_FONT)), TRUE);
    button->SetCaption(text);
    actions_.push_back({actionId, leftAligned, std::move(button)});
    Arrange();
    return true;
}

bool CActionArea::RemoveAction(LONG actionId) {
    const auto found = std::ranges::find(actions_, actionId, &Action::id);
    if (found == actions_.end()) return false;
    const Action removed = std::move(*found);
    actions_.erase(found);
    removed.button->DestroyWindow();
    Arrange();
    return true;
}

void CActionArea::RemoveAllActions() {
    for (const Action& action : std::exchange(actions_, {})) action.button->DestroyWindow();
}

void CActionArea::EnableAction(LONG actionId, bool enable) {
    if (const Action* action = Find(actionId)) action->button->EnableWindow(enable);
}

void CActionArea::EnableAll(bool enable) {
    for (const Action& action : actions_) action.button->EnableWindow(enable);
}

bool CActionArea::SetActionText(const std::wstring& text, LONG actionId) {
    const Action* action = Find(actionId);
    if (action) action->button->SetCaption(text);
    return action != nullptr;
}

const CActionArea::Action* CActionArea::Find(LONG actionId) const {
    const auto found = std::ranges::find(actions_, actionId, &Action::id);
    return found == actions_.end() ? nullptr : &*found;
}

// The event may remove the button, or end the area.
LRESULT CActionArea::OnClick(WORD, WORD, HWND control, BOOL&) {
    const auto clicked =
        std::ranges::find(actions_, control, [](const Action& action) { return action.button->m_hWnd; });
    if (clicked == actions_.end() || !controller_) return 0;
    CActionEvent event(clicked->id);
    controller_->FireEvent(event);
    return 0;
}

// --- the logo ---

bool CActionArea::SetLogoBitmap(const std::wstring& path) {
    GdiObjectPtr bitmap = LoadBitmapFile(path);
    if (!bitmap) return false;
    logo_ = std::move(bitmap);
    logoSize_ = GetFittingSize(logo_.get(), height_ - 2 * logoCorner.y);
    const HDC dc = CreateCompatibleDC(nullptr);
    SelectObject(dc, logo_.get());
    logoBackground_ = GetPixel(dc, 0, 0);
    DeleteDC(dc);
    ShowLogo();
    return true;
}

bool CActionArea::SetLogoText(const std::wstring& text, const LOGFONTW& font, COLORREF color) {
    LOGFONTW description = font;
    description.lfHeight = height_ - 2 * logoCorner.y;
    logo_.reset();
    logoText_ = text;
    logoFont_.reset(CreateFontIndirectW(&description));
    logoColor_ = color;
    const HDC dc = GetDC(m_hWnd);
    SelectObject(dc, logoFont_.get());
    GetTextExtentPoint32W(dc, text.c_str(), static_cast<int>(text.size()), &logoSize_);
    ReleaseDC(m_hWnd, dc);
    if (!text.empty()) logoSize_.cx += logoTextMargin;
    ShowLogo();
    return true;
}

void CActionArea::ShowLogo() {
    Arrange();
    Invalidate();
}

LRESULT CActionArea::OnPaint(UINT, WPARAM, LPARAM, BOOL&) {
    PAINTSTRUCT paint;
    const HDC dc = BeginPaint(m_hWnd, &paint);
    if (logo_) {
        BITMAP picture;
        GetObjectW(logo_.get(), sizeof picture, &picture);
        const HDC source = CreateCompatibleDC(dc);
        SelectObject(source, logo_.get());
        SetStretchBltMode(dc, HALFTONE);
        TransparentBlt(dc, logoCorner.x, logoCorner.y, logoSize_.cx, logoSize_.cy, source, 0, 0,
                       picture.bmWidth, picture.bmHeight, logoBackground_);
        DeleteDC(source);
    } else if (!logoText_.empty()) {
        RECT place{logoCorner.x, logoCorner.y, logoCorner.x + logoSize_.cx, logoCorner.y + logoSize_.cy};
        SelectObject(dc, logoFont_.get());
        SetTextColor(dc, logoColor_);
        SetBkMode(dc, TRANSPARENT);
        DrawTextW(dc, logoText_.c_str(), -1, &place, DT_SINGLELINE | DT_NOPREFIX);
    }
    EndPaint(m_hWnd, &paint);
    return 0;
}

// --- the rest ---

LRESULT CActionArea::OnSize(UINT, WPARAM, LPARAM, BOOL&) {
    Arrange();
    return 0;
}

LRESULT CActionArea::OnHelp(UINT, WPARAM, LPARAM lParam, BOOL&) {
    ForwardHelpRequest(controller_, *reinterpret_cast<const HELPINFO*>(lParam));
    return TRUE;
}

void CActionArea::Arrange() {
    RECT client;
    GetClientRect(&client);
    const auto sizeOf = [](const Action& action) {
        RECT button;
        action.button->GetClientRect(&button);
        return SIZE{button.right, button.bottom};
    };
    const auto place = [&](const Action& action, int x, SIZE size) {
        action.button->MoveWindow(x, (client.bottom - size.cy) / 2, size.cx, size.cy);
    };
    int left = logoSize_.cx > 0 ? logoSize_.cx + logoToButtons : 0;
    for (const Action& action : actions_) {
        if (!action.leftAligned) continue;
        const SIZE size = sizeOf(action);
        place(action, left + gap, size);
        left += gap + size.cx;
    }
    int right = client.right;
    for (const Action& action : std::views::reverse(actions_)) {
        if (action.leftAligned) continue;
        const SIZE size = sizeOf(action);
        right -= size.cx + gap;
        place(action, right, size);
    }
}
