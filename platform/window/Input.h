#pragma once

#include "platform/window/Window.h"

// Focus, keyboard, mouse and cursor. Each thread has its own focus, capture and state of the keys.

// --- focus ---

// The window before, or null when nothing changes: `window` is hidden or disabled, or inside one that is, or
// another thread's. WM_KILLFOCUS comes first, then WM_SETFOCUS.
HWND SetFocus(HWND window);
HWND GetFocus();
// Gives the focus to the control of this top-level window that had it last, else to the window itself.
HWND SetActiveWindow(HWND topLevel);
HWND GetActiveWindow();  // the top-level window of the focus

// --- keyboard ---

// Letters and digits are their capital character.
inline constexpr UINT VK_LBUTTON = 0x01;
inline constexpr UINT VK_RBUTTON = 0x02;
inline constexpr UINT VK_MBUTTON = 0x04;
inline constexpr UINT VK_BACK = 0x08;
inline constexpr UINT VK_TAB = 0x09;
inline constexpr UINT VK_RETURN = 0x0D;
inline constexpr UINT VK_SHIFT = 0x10;
inline constexpr UINT VK_CONTROL = 0x11;
inline constexpr UINT VK_MENU = 0x12;  // Alt
inline constexpr UINT VK_ESCAPE = 0x1B;
inline constexpr UINT VK_SPACE = 0x20;
inline constexpr UINT VK_PRIOR = 0x21;
inline constexpr UINT VK_NEXT = 0x22;
inline constexpr UINT VK_END = 0x23;
inline constexpr UINT VK_HOME = 0x24;
inline constexpr UINT VK_LEFT = 0x25;
inline constexpr UINT VK_UP = 0x26;
inline constexpr UINT VK_RIGHT = 0x27;
inline constexpr UINT VK_DOWN = 0x28;
inline constexpr UINT VK_INSERT = 0x2D;
inline constexpr UINT VK_DELETE = 0x2E;
inline constexpr UINT VK_APPS = 0x5D;  // the menu key
inline constexpr UINT VK_F1 = 0x70;
inline constexpr UINT VK_F10 = 0x79;
inline constexpr UINT VK_PACKET = 0xE7;  // a character without a key of its own

// Negative while the key is held, as of the message taken last.
SHORT GetKeyState(int key);

// --- mouse ---

inline constexpr UINT MK_LBUTTON = 0x0001;
inline constexpr UINT MK_RBUTTON = 0x0002;
inline constexpr UINT MK_SHIFT = 0x0004;
inline constexpr UINT MK_CONTROL = 0x0008;
inline constexpr UINT MK_MBUTTON = 0x0010;

// The wheel goes to the window under the mouse, wherever the focus is. One that has nothing to scroll leaves
// it to its parent (DefWindowProcW), so a page scrolls under closed lists and dates, too.
inline constexpr int WHEEL_DELTA = 120;

// While a window has the capture, it gets all mouse input of the thread, an opened list the wheel, too. The
// one that loses it hears WM_CAPTURECHANGED; it also ends when the window is hidden, disabled or destroyed.
HWND SetCapture(HWND window);
BOOL ReleaseCapture();
HWND GetCapture();

// Answers to WM_NCHITTEST. HTTRANSPARENT lets the mouse through to what lies beneath: statics without
// SS_NOTIFY and group boxes answer it, and a disabled child lets it through without being asked.
inline constexpr LRESULT HTTRANSPARENT = -1;
inline constexpr LRESULT HTNOWHERE = 0;
inline constexpr LRESULT HTCLIENT = 1;
inline constexpr LRESULT HTHSCROLL = 6;
inline constexpr LRESULT HTVSCROLL = 7;
inline constexpr LRESULT HTBORDER = 18;

HWND WindowFromPoint(POINT screen);
BOOL GetCursorPos(POINT* screen);

// --- cursor ---

inline const LPCWSTR IDC_ARROW = reinterpret_cast<LPCWSTR>(std::uintptr_t{32512});
inline const LPCWSTR IDC_IBEAM = reinterpret_cast<LPCWSTR>(std::uintptr_t{32513});
inline const LPCWSTR IDC_WAIT = reinterpret_cast<LPCWSTR>(std::uintptr_t{32514});
inline const LPCWSTR IDC_SIZEWE = reinterpret_cast<LPCWSTR>(std::uintptr_t{32644});

// The system's cursors only: `instance` is null.
HCURSOR LoadCursorW(HINSTANCE instance, LPCWSTR name);
HCURSOR SetCursor(HCURSOR cursor);

// --- where input comes from: the screen, and tests ---

struct KeyInput {
    UINT key = 0;
    bool down = false;
    wchar_t character = 0;  // what the key types, with the modifiers that are held
};

struct MouseInput {
    UINT message = WM_MOUSEMOVE;  // or a button's down or up message, or a wheel's
    POINT point = {};             // on the screen
    int wheel = 0;
    HWND topLevel = nullptr;  // under the mouse; null: the highest one there
};

// For the calling thread's windows.
void InjectKey(const KeyInput& input);
void InjectMouse(const MouseInput& input);

// While it lives, the keyboard goes to `window` whatever has the focus: for menus, which never take it.
class KeyboardCapture {
public:
    explicit KeyboardCapture(HWND window);
    ~KeyboardCapture();
    KeyboardCapture(const KeyboardCapture&) = delete;
    KeyboardCapture& operator=(const KeyboardCapture&) = delete;

private:
    HWND before_;
};
