#pragma once

#include <span>
#include <string_view>

#include "platform/window/Window.h"

// Dialogs out of tables. A module brings its tables as resources (Resource.h):
//
//     constexpr DialogControl eepromControls[] = {
//         {.id = 214, .className = L"EDIT", .x = 11, .y = 33, .width = 200, .height = 14},
//         {.id = 216, .className = L"BUTTON", .text = L"Browse", .x = 220, .y = 33, .width = 85},
//     };
//     constexpr DialogTemplate dialogs[] = {
//         {.id = 211, .width = 312, .height = 112, .style = WS_CHILD, .controls = eepromControls},
//     };
//
// Places and sizes are in dialog units: 4 x 8 of them are 6 x 13 pixels. The font is DEFAULT_GUI_FONT.

struct DialogControl {
    int id = 0;
    LPCWSTR className = L"STATIC";  // or an ActiveX control's class id, "{C5412DE7-...}"
    LPCWSTR text = nullptr;
    int x = 0;
    int y = 0;
    int width = 0;
    int height = 0;
    DWORD style = 0;  // WS_CHILD and WS_VISIBLE are added
    DWORD exStyle = 0;
    std::string_view properties = {};  // of an ActiveX control: what it has stored for IPersistStreamInit
};

// The class that holds ActiveX controls; each module registers its own one. Its WM_CREATE finds the class id
// as the window's text and the DialogControl as parameter, and answers -1 when there is no such control.
inline constexpr LPCWSTR axHostClassName = L"AtlAxWin";

struct DialogTemplate {
    int id = 0;
    LPCWSTR caption = nullptr;
    int x = 0;
    int y = 0;
    int width = 0;  // of the client area
    int height = 0;
    DWORD style = 0;  // without WS_VISIBLE its creator shows it
    DWORD exStyle = 0;
    std::span<const DialogControl> controls = {};
    LPCWSTR className = L"#32770";
};

// The dialog, in `parent` or owned by it. When WM_INITDIALOG comes, all its controls exist; wParam is the
// first tab stop, which gets the focus if the answer is TRUE, and lParam is `parameter`. Null when a control
// cannot be created: the dialog has then been destroyed again.
HWND CreateDialogIndirectParamW(HINSTANCE instance, const DialogTemplate& dialog, HWND parent,
                                LPARAM parameter);
// The same from a resource of the module.
HWND CreateDialogParamW(HINSTANCE instance, LPCWSTR name, HWND parent, LPARAM parameter);

// From dialog units to pixels, rounded.
constexpr int DialogUnitsToX(int units) {
    return (units * 6 + 2) / 4;
}
constexpr int DialogUnitsToY(int units) {
    return (units * 13 + 4) / 8;
}
