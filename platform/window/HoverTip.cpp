#include "platform/window/HoverTip.h"

#include "platform/window/ToolTipMessages.h"

void HoverTip::OnMouse(UINT message, WPARAM wParam, LPARAM lParam, int part) {
    if (!IsWindow(tip_)) {
        tip_ = CreateWindowExW(0, L"tooltips_class32", nullptr, 0, 0, 0, 0, 0, control_, nullptr, nullptr,
                               nullptr);
        TTTOOLINFOW tool;
        tool.uFlags = TTF_IDISHWND;
        tool.hwnd = control_;
        tool.uId = reinterpret_cast<std::uintptr_t>(control_);
        tool.lpszText = LPSTR_TEXTCALLBACKW;
        SendMessageW(tip_, TTM_ADDTOOLW, 0, reinterpret_cast<LPARAM>(&tool));
        SendMessageW(tip_, WM_SETFONT, static_cast<WPARAM>(SendMessageW(control_, WM_GETFONT, 0, 0)), FALSE);
    }
    if (part != part_) SendMessageW(tip_, TTM_POP, 0, 0);
    part_ = part;
    MSG relayed;
    relayed.hwnd = control_;
    relayed.message = message;
    relayed.wParam = wParam;
    relayed.lParam = lParam;
    SendMessageW(tip_, TTM_RELAYEVENT, 0, reinterpret_cast<LPARAM>(&relayed));
}
