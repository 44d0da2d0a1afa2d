#pragma once

#include <array>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

#include "platform/window/HandleTable.h"
#include "platform/window/ScrollBar.h"
#include "platform/window/Subclass.h"
#include "platform/window/Window.h"
#include "platform/window/WindowClass.h"

// What the layer keeps of each window. For the files of this folder only.

struct Subclass {
    SUBCLASSPROC procedure = nullptr;
    std::uintptr_t id = 0;
    std::uintptr_t reference = 0;
    std::uint64_t serial = 0;  // rises with each new subclass of any window
};

struct WindowRecord {
    HWND handle = nullptr;
    DWORD threadId = 0;
    std::shared_ptr<const WindowClass> windowClass;
    HINSTANCE instance = nullptr;
    WNDPROC procedure = nullptr;
    std::vector<Subclass> subclasses;  // the last one sees a message first

    HWND parent = nullptr;       // null for a top-level window
    HWND owner = nullptr;        // of a top-level window: it goes when its owner goes
    std::vector<HWND> children;  // in tab order; each is drawn over those before it

    std::wstring text;
    DWORD style = 0;
    DWORD exStyle = 0;
    RECT rectangle;   // in the parent's client area; for a top-level window on the screen
    SIZE clientSize;  // as WM_SIZE has told it
    SIZE smallest;    // as WM_GETMINMAXINFO has answered last
    std::uintptr_t id = 0;
    std::intptr_t userData = 0;
    DWORD helpId = 0;
    std::array<HICON, 2> icons{};  // ICON_SMALL, ICON_BIG

    std::array<SCROLLINFO, 2> scrollBars;  // SB_HORZ, SB_VERT

    HWND lastFocus = nullptr;    // in this window, at any depth
    HWND focusBefore = nullptr;  // had it before this window, in the same top-level one
    int leaving = 0;             // above 0 while it is about to be hidden, disabled or destroyed
    bool destroySent = false;
    bool ncDestroySent = false;

    std::shared_ptr<class Control> control;  // of a system class
    std::shared_ptr<class Surface> surface;  // the window's own picture, which the drawing makes
};

// How much of a window each of its edges takes from the client area.
RECT FrameOf(const WindowRecord& record);
RECT ClientRectOf(const WindowRecord& record);

// All windows, locked for as long as this object lives. Nothing that may call back runs meanwhile: no window
// procedure and no other function of this layer that locks the windows itself. No other lock is taken inside.
class LockedWindows {
public:
    LockedWindows();

    WindowRecord* Find(HWND window) const;
    HWND Add(std::shared_ptr<WindowRecord> record);  // null when there are too many
    // The caller keeps the record until the lock is gone.
    std::shared_ptr<WindowRecord> Remove(HWND window);
    std::vector<HWND> OfThread(DWORD threadId) const;
    // From the lowest to the highest.
    std::vector<HWND>& TopLevel() const;
    // The window and all its parents: visible, enabled and not about to go.
    bool IsUsable(HWND window) const;
    bool IsVisible(HWND window) const;
    HWND RootOf(HWND window) const;
    // The window in this one that had the focus last, or the nearest one around it that could have it now;
    // else null.
    HWND LastFocusIn(HWND window) const;
    // Where (0, 0) of its client area is on the screen.
    POINT ClientOrigin(HWND window) const;

private:
    std::unique_lock<std::mutex> lock_;
};

// A copy, since each call to a window may change the tree.
std::vector<HWND> ChildrenOf(HWND window);

// As DefWindowProcW keeps it.
std::wstring TextOf(HWND window);
// The window's own one, else its class's.
HICON IconOf(HWND window, int kind);
// As WM_GETTEXT answers: what fits into `room`, the terminating zero included; gives its length.
LRESULT CopyText(std::wstring_view text, std::size_t room, LPWSTR target);
