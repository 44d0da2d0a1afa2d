/*
 * Adds handling of focus and Return to the system's push button. The flag returnIsDown_ links the
 * handlers: a Return going down sets it, a change of focus clears it, and the release sends the
 * click to the parent only if it was set.
 */
#include "ui/framework/controls/AtlButtonBase.h"

#include <utility>

#include "platform/window/ButtonMessages.h"
#include "platform/window/DialogKeys.h"

void CAtlButtonBase::SetCaption(const std::wstring& text) {
    std::wstring caption;
    // A button takes a single "&" as the mark of its access key, so "A&B" is set as "A&&B".
    for (const wchar_t character : text) caption.append(character == L'&' ? 2 : 1, character);
    SetWindowText(caption.c_str());
}

BOOL CAtlButtonBase::ProcessWindowMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam,
                                          LRESULT& result, DWORD) {
    const MessageRouter route(this, window, message, wParam, lParam, result);
    return route.Message(WM_SETFOCUS, &CAtlButtonBase::OnFocus) ||
           route.Message(WM_KILLFOCUS, &CAtlButtonBase::OnFocus) ||
           route.Message(WM_KEYDOWN, &CAtlButtonBase::OnKeyDown) ||
           route.Message(WM_KEYUP, &CAtlButtonBase::OnKeyUp) ||
           route.Message(WM_GETDLGCODE, &CAtlButtonBase::OnGetDlgCode);
}

LRESULT CAtlButtonBase::OnFocus(UINT message, WPARAM, LPARAM, BOOL& handled) {
    // Left unhandled so that the button's own focus handling still runs.
    handled = FALSE;
    // A Return whose press and release fall on different windows must not count as a click.
    returnIsDown_ = false;
    const DWORD style = LOWORD(GetStyle()) & ~BS_DEFPUSHBUTTON;
    SendMessage(BM_SETSTYLE, style | (message == WM_SETFOCUS ? BS_DEFPUSHBUTTON : 0), TRUE);
    return 0;
}

LRESULT CAtlButtonBase::OnKeyDown(UINT, WPARAM key, LPARAM, BOOL& handled) {
    handled = FALSE;
    if (key == VK_RETURN) returnIsDown_ = true;
    return 0;
}

LRESULT CAtlButtonBase::OnKeyUp(UINT, WPARAM key, LPARAM, BOOL& handled) {
    handled = key == VK_RETURN;
    // Taking the flag back here gives one click for each press, even if the key repeated while it
    // was down.
    if (!handled || !std::exchange(returnIsDown_, false)) return 0;
    ::SendMessageW(GetParent(), WM_COMMAND, LOWORD(GetDlgCtrlID()), reinterpret_cast<LPARAM>(m_hWnd));
    return 0;
}

// The dialog keeps the Return that it asks about here.
LRESULT CAtlButtonBase::OnGetDlgCode(UINT, WPARAM, LPARAM asked, BOOL&) {
    // Null when the question is not about a certain message.
    const auto* key = reinterpret_cast<const MSG*>(asked);
    if (key && key->message == WM_KEYDOWN && key->wParam == VK_RETURN) returnIsDown_ = true;
    return DLGC_BUTTON | DLGC_UNDEFPUSHBUTTON;
}
