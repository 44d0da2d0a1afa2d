#include "ui/framework/controls/PackedAsciiControl.h"

#include <algorithm>

#include "platform/window/Clipboard.h"
#include "platform/window/EditMessages.h"

namespace {

// Small letters become capitals in the field.
bool IsAllowed(wchar_t character) {
    return (character >= L' ' && character <= L'_') || (character >= L'a' && character <= L'z');
}

}  // namespace

void CFdtPackedAsciiControl::Create() {
    CFdtTextControl::Create();
    ModifyStyle(0, ES_UPPERCASE);
}

BOOL CFdtPackedAsciiControl::ProcessWindowMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam,
                                                  LRESULT& result, DWORD map) {
    const MessageRouter route(this, window, message, wParam, lParam, result);
    return route.Message(WM_CHAR, &CFdtPackedAsciiControl::OnChar) ||
           route.Message(WM_PASTE, &CFdtPackedAsciiControl::OnPaste) ||
           CFdtTextControl::ProcessWindowMessage(window, message, wParam, lParam, result, map);
}

LRESULT CFdtPackedAsciiControl::OnChar(UINT, WPARAM character, LPARAM, BOOL& handled) {
    handled = character != VK_BACK && !IsAllowed(static_cast<wchar_t>(character));
    return 0;
}

LRESULT CFdtPackedAsciiControl::OnPaste(UINT, WPARAM, LPARAM, BOOL& handled) {
    if (!OpenClipboard(m_hWnd)) return 0;
    const std::wstring text = TextInMemory(static_cast<HGLOBAL>(GetClipboardData(CF_UNICODETEXT)));
    CloseClipboard();
    handled = text.empty() || !std::ranges::all_of(text, IsAllowed);
    return 0;
}
