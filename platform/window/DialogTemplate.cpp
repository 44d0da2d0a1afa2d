#include "platform/window/DialogTemplate.h"

#include "platform/system/LastError.h"
#include "platform/window/DialogKeys.h"
#include "platform/window/Gdi.h"
#include "platform/window/Input.h"
#include "platform/window/Resource.h"
#include "platform/window/WindowRecord.h"

namespace {

// Such a window is larger than its client area by its frame.
SIZE SizeAround(const DialogTemplate& dialog) {
    WindowRecord record;
    record.style = dialog.style;
    record.exStyle = dialog.exStyle;
    const RECT frame = FrameOf(record);
    return {DialogUnitsToX(dialog.width) + frame.left + frame.right,
            DialogUnitsToY(dialog.height) + frame.top + frame.bottom};
}

void GiveFont(HWND window) {
    SendMessageW(window, WM_SETFONT, reinterpret_cast<WPARAM>(GetStockObject(DEFAULT_GUI_FONT)), FALSE);
}

bool CreateControl(HINSTANCE instance, HWND dialog, const DialogControl& control) {
    const bool isAx = control.className[0] == L'{';
    const auto id = static_cast<std::uintptr_t>(control.id);
    const HWND window = CreateWindowExW(
        control.exStyle, isAx ? axHostClassName : control.className, isAx ? control.className : control.text,
        WS_CHILD | WS_VISIBLE | control.style, DialogUnitsToX(control.x), DialogUnitsToY(control.y),
        DialogUnitsToX(control.width), DialogUnitsToY(control.height), dialog, reinterpret_cast<HMENU>(id),
        instance, isAx ? const_cast<DialogControl*>(&control) : nullptr);
    if (!window) return false;
    GiveFont(window);
    if (SendMessageW(window, WM_GETDLGCODE, 0, 0) & DLGC_DEFPUSHBUTTON)
        SendMessageW(dialog, DM_SETDEFID, id, 0);
    return true;
}

}  // namespace

HWND CreateDialogIndirectParamW(HINSTANCE instance, const DialogTemplate& dialog, HWND parent,
                                LPARAM parameter) {
    const SIZE size = SizeAround(dialog);
    const HWND window =
        CreateWindowExW(dialog.exStyle, dialog.className, dialog.caption, dialog.style & ~WS_VISIBLE,
                        DialogUnitsToX(dialog.x), DialogUnitsToY(dialog.y), size.cx, size.cy, parent, nullptr,
                        instance, nullptr);
    if (!window) return nullptr;
    GiveFont(window);
    for (const DialogControl& control : dialog.controls) {
        if (CreateControl(instance, window, control)) continue;
        const DWORD reason = GetLastError();
        DestroyWindow(window);
        SetLastError(reason);
        return nullptr;
    }

    const HWND first = GetNextDlgTabItem(window, nullptr, FALSE);
    const bool givesFocus =
        SendMessageW(window, WM_INITDIALOG, reinterpret_cast<WPARAM>(first), parameter) != 0;
    if (dialog.style & WS_VISIBLE) ShowWindow(window, SW_SHOW);
    if (givesFocus && first) SetFocus(first);
    return IsWindow(window) ? window : nullptr;
}

HWND CreateDialogParamW(HINSTANCE instance, LPCWSTR name, HWND parent, LPARAM parameter) {
    const DialogTemplate* dialog = FindDialog(instance, name);
    return dialog ? CreateDialogIndirectParamW(instance, *dialog, parent, parameter) : nullptr;
}
