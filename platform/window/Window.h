#pragma once

#include <string>

#include "platform/system/Types.h"
#include "platform/window/Message.h"

// Windows. A handle is a number that is looked up: every call on a dead one fails quietly, and its value is
// not reused soon. A window belongs to the thread that creates it; any thread may ask about it, and what
// changes it is done on its own thread while the caller waits.

using WNDPROC = LRESULT (*)(HWND window, UINT message, WPARAM wParam, LPARAM lParam);
using ATOM = WORD;
using HMENU = struct MenuHandle*;
using HICON = struct IconHandle*;
using HCURSOR = HICON;
using HBRUSH = struct GdiHandle*;

// --- classes: a class belongs to the module that registers it, the system's own ones to all ---

inline constexpr UINT CS_DBLCLKS = 0x0008;
inline constexpr UINT CS_GLOBALCLASS = 0x4000;

struct WNDCLASSEXW {
    UINT cbSize = sizeof(WNDCLASSEXW);
    UINT style = 0;
    WNDPROC lpfnWndProc = nullptr;
    int cbClsExtra = 0;
    int cbWndExtra = 0;
    HINSTANCE hInstance = nullptr;
    HICON hIcon = nullptr;
    HCURSOR hCursor = nullptr;
    HBRUSH hbrBackground = nullptr;
    LPCWSTR lpszMenuName = nullptr;
    LPCWSTR lpszClassName = nullptr;
    HICON hIconSm = nullptr;
};

ATOM RegisterClassExW(const WNDCLASSEXW* windowClass);
BOOL UnregisterClassW(LPCWSTR name, HINSTANCE instance);
BOOL GetClassInfoExW(HINSTANCE instance, LPCWSTR name, WNDCLASSEXW* windowClass);

// --- life ---

struct CREATESTRUCTW {
    LPVOID lpCreateParams = nullptr;
    HINSTANCE hInstance = nullptr;
    HMENU hMenu = nullptr;
    HWND hwndParent = nullptr;
    int cy = 0;
    int cx = 0;
    int y = 0;
    int x = 0;
    LONG style = 0;
    LPCWSTR lpszName = nullptr;
    LPCWSTR lpszClass = nullptr;
    DWORD dwExStyle = 0;
};

inline constexpr DWORD WS_TABSTOP = 0x00010000;
inline constexpr DWORD WS_GROUP = 0x00020000;
inline constexpr DWORD WS_THICKFRAME = 0x00040000;  // of a top-level window: a person may size it
inline constexpr DWORD WS_SYSMENU = 0x00080000;
inline constexpr DWORD WS_HSCROLL = 0x00100000;
inline constexpr DWORD WS_VSCROLL = 0x00200000;
inline constexpr DWORD WS_BORDER = 0x00800000;
inline constexpr DWORD WS_CAPTION = 0x00C00000;
inline constexpr DWORD WS_CLIPCHILDREN = 0x02000000;
inline constexpr DWORD WS_CLIPSIBLINGS = 0x04000000;
inline constexpr DWORD WS_DISABLED = 0x08000000;
inline constexpr DWORD WS_VISIBLE = 0x10000000;
inline constexpr DWORD WS_CHILD = 0x40000000;
inline constexpr DWORD WS_POPUP = 0x80000000;

inline constexpr DWORD WS_EX_TOOLWINDOW = 0x00000080;
inline constexpr DWORD WS_EX_CLIENTEDGE = 0x00000200;
inline constexpr DWORD WS_EX_CONTROLPARENT = 0x00010000;
inline constexpr DWORD WS_EX_NOACTIVATE = 0x08000000;

inline constexpr int CW_USEDEFAULT = static_cast<int>(0x80000000);

// Null when the class is unknown, the parent dead, WM_NCCREATE answers FALSE or WM_CREATE answers -1.
HWND CreateWindowExW(DWORD exStyle, LPCWSTR className, LPCWSTR text, DWORD style, int x, int y, int width,
                     int height, HWND parent, HMENU menuOrId, HINSTANCE instance, LPVOID parameter);
// On the window's own thread only. The windows in it and the ones it owns go with it.
BOOL DestroyWindow(HWND window);
BOOL IsWindow(HWND window);
DWORD GetWindowThreadProcessId(HWND window, DWORD* processId);

// --- procedures and values ---

LRESULT DefWindowProcW(HWND window, UINT message, WPARAM wParam, LPARAM lParam);

// With WM_STYLECHANGED.
struct STYLESTRUCT {
    DWORD styleOld = 0;
    DWORD styleNew = 0;
};

inline constexpr int GWLP_WNDPROC = -4;
inline constexpr int GWLP_HINSTANCE = -6;
inline constexpr int GWLP_ID = -12;
inline constexpr int GWL_STYLE = -16;
inline constexpr int GWL_EXSTYLE = -20;
inline constexpr int GWLP_USERDATA = -21;
std::intptr_t GetWindowLongPtrW(HWND window, int index);
// Gives the old value back. A changed style takes effect at once.
std::intptr_t SetWindowLongPtrW(HWND window, int index, std::intptr_t value);

// --- the tree ---

HWND GetParent(HWND window);  // of a top-level window its owner

inline constexpr UINT GA_PARENT = 1;
inline constexpr UINT GA_ROOT = 2;
HWND GetAncestor(HWND window, UINT kind);

inline constexpr UINT GW_HWNDFIRST = 0;
inline constexpr UINT GW_HWNDLAST = 1;
inline constexpr UINT GW_HWNDNEXT = 2;
inline constexpr UINT GW_HWNDPREV = 3;
inline constexpr UINT GW_OWNER = 4;
inline constexpr UINT GW_CHILD = 5;
// Siblings stand in tab order, a new one last; each is drawn over those before it.
HWND GetWindow(HWND window, UINT relation);
BOOL IsChild(HWND parent, HWND window);  // at any depth

HWND GetDlgItem(HWND parent, int id);
int GetDlgCtrlID(HWND window);

// --- text ---

BOOL SetWindowTextW(HWND window, LPCWSTR text);
int GetWindowTextLengthW(HWND window);
int GetWindowTextW(HWND window, LPWSTR text, int size);  // cut to `size`, the terminating zero included

// --- place: a window's rectangle holds its frame and its client area ---

BOOL GetWindowRect(HWND window, RECT* rect);  // on the screen
BOOL GetClientRect(HWND window, RECT* rect);  // from (0, 0)
BOOL ClientToScreen(HWND window, POINT* point);
BOOL ScreenToClient(HWND window, POINT* point);
// Between client areas; null stands for the screen.
int MapWindowPoints(HWND from, HWND to, POINT* points, UINT count);

inline constexpr UINT SWP_NOSIZE = 0x0001;
inline constexpr UINT SWP_NOMOVE = 0x0002;
inline constexpr UINT SWP_NOZORDER = 0x0004;
inline constexpr UINT SWP_NOREDRAW = 0x0008;
inline constexpr UINT SWP_NOACTIVATE = 0x0010;
inline constexpr UINT SWP_FRAMECHANGED = 0x0020;
inline constexpr UINT SWP_SHOWWINDOW = 0x0040;
inline constexpr UINT SWP_HIDEWINDOW = 0x0080;
inline constexpr UINT SWP_NOSENDCHANGING = 0x0400;
inline constexpr UINT SWP_NOCLIENTSIZE = 0x0800;  // in WM_WINDOWPOSCHANGED: the client area kept its size
inline constexpr UINT SWP_NOCLIENTMOVE = 0x1000;

struct WINDOWPOS {
    HWND hwnd = nullptr;
    HWND hwndInsertAfter = nullptr;
    int x = 0;
    int y = 0;
    int cx = 0;
    int cy = 0;
    UINT flags = 0;
};

// Besides a sibling to stand directly after: over all siblings, or under them.
inline const HWND HWND_TOP = nullptr;
inline const HWND HWND_BOTTOM = reinterpret_cast<HWND>(std::uintptr_t{1});

BOOL SetWindowPos(HWND window, HWND insertAfter, int x, int y, int width, int height, UINT flags);
BOOL MoveWindow(HWND window, int x, int y, int width, int height, BOOL repaint);

// With WM_GETMINMAXINFO, which a top-level window with WS_THICKFRAME gets before its size changes and when it
// is shown: a person cannot make it smaller than it answers.
struct MINMAXINFO {
    POINT ptMinTrackSize;
};

inline constexpr UINT SW_SCROLLCHILDREN = 1;
// Moves the windows in it and has the client area painted anew.
int ScrollWindowEx(HWND window, int x, int y, const RECT* scroll, const RECT* clip, void* updateRegion,
                   RECT* update, UINT flags);

// --- showing and enabling: a window that goes loses the focus first, while all is still whole ---

inline constexpr int SW_HIDE = 0;
inline constexpr int SW_SHOWNORMAL = 1;
inline constexpr int SW_SHOWNOACTIVATE = 4;
inline constexpr int SW_SHOW = 5;
inline constexpr int SW_SHOWNA = 8;

BOOL ShowWindow(HWND window, int command);    // whether it was visible
BOOL IsWindowVisible(HWND window);            // with all its parents
BOOL EnableWindow(HWND window, BOOL enable);  // whether it was disabled
BOOL IsWindowEnabled(HWND window);

// --- in the task bar ---

// With WM_SETICON, which gives the one before back, and WM_GETICON. The icons stay the program's. Without one
// a window has its class's.
inline constexpr int ICON_SMALL = 0;
inline constexpr int ICON_BIG = 1;

// The program's name where the task bar puts its windows together; before the first window is shown. Without
// it that is the name of its file. The text under a window's icon is the window's own.
HRESULT SetCurrentProcessExplicitAppUserModelID(LPCWSTR name);

// --- help ---

inline constexpr int HELPINFO_WINDOW = 1;

// What WM_HELP points at: the window that asked, and its help context id.
struct HELPINFO {
    UINT cbSize = sizeof(HELPINFO);
    int iContextType = HELPINFO_WINDOW;
    int iCtrlId = 0;
    HWND hItemHandle = nullptr;
    std::uintptr_t dwContextId = 0;
    POINT MousePos = {};
};

BOOL SetWindowContextHelpId(HWND window, DWORD id);
DWORD GetWindowContextHelpId(HWND window);
