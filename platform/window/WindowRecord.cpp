/*
 * Keeps one table of all windows, with the order of the top-level ones, and walks the tree that
 * the records form through their parent and child handles. A LockedWindows object holds the
 * table's mutex from its construction to its end, and a record found through it may be used just
 * that long. Some free functions at the end take the lock themselves and give back copies or plain
 * handles, so they must not be called where the same thread already has a LockedWindows.
 */
#include "platform/window/WindowRecord.h"

#include <algorithm>

#include "platform/system/NeverDestroyed.h"
#include "platform/system/Wait.h"
#include "platform/window/SystemValues.h"

namespace {

struct WindowTable {
    std::mutex lock;
    HandleTable<HWND, WindowRecord> records{GuiHandleKind::User};
    std::vector<HWND> topLevel;
};

WindowTable& Table() {
    static NeverDestroyed<WindowTable> table;
    return *table;
}

}  // namespace

LockedWindows::LockedWindows() : lock_(Table().lock) {}

WindowRecord* LockedWindows::Find(HWND window) const {
    // The plain pointer outlives this line because the table goes on owning the record.
    WindowRecord* record = Table().records.Find(window).get();
    if (!record) SetLastError(ERROR_INVALID_WINDOW_HANDLE);
    return record;
}

HWND LockedWindows::Add(std::shared_ptr<WindowRecord> record) {
    // Taken before the move, which leaves `record` empty. When the table is full this reference
    // points to nothing, so the return below must come before its first use.
    WindowRecord& added = *record;
    const HWND handle = Table().records.Add(std::move(record));
    if (!handle) return nullptr;  // the table is full, and the record gone
    added.handle = handle;
    // The new handle goes to the end of its siblings: last in tab order and drawn on top.
    WindowRecord* parent = added.parent ? Find(added.parent) : nullptr;
    (parent ? parent->children : TopLevel()).push_back(added.handle);
    return added.handle;
}

std::shared_ptr<WindowRecord> LockedWindows::Remove(HWND window) {
    auto record = Table().records.Remove(window);
    if (!record) return nullptr;
    // When a whole thread's windows go, a parent may go before its child. The erase then runs on
    // the top-level list, finds nothing and changes nothing.
    WindowRecord* parent = record->parent ? Find(record->parent) : nullptr;
    std::erase(parent ? parent->children : TopLevel(), window);
    return record;
}

std::vector<HWND> LockedWindows::OfThread(DWORD threadId) const {
    std::vector<HWND> found;
    Table().records.ForEach([&](const WindowRecord& record) {
        if (record.threadId == threadId) found.push_back(record.handle);
    });
    return found;
}

std::vector<HWND>& LockedWindows::TopLevel() const {
    return Table().topLevel;
}

bool LockedWindows::IsUsable(HWND window) const {
    const WindowRecord* record = Find(window);
    while (record && record->style & WS_VISIBLE && !(record->style & WS_DISABLED) && record->leaving == 0) {
        if (!record->parent) return true;
        record = Find(record->parent);
    }
    return false;
}

bool LockedWindows::IsVisible(HWND window) const {
    const WindowRecord* record = Find(window);
    while (record && record->style & WS_VISIBLE) {
        if (!record->parent) return true;
        record = Find(record->parent);
    }
    return false;
}

HWND LockedWindows::RootOf(HWND window) const {
    const WindowRecord* record = Find(window);
    while (record && record->parent) record = Find(record->parent);
    return record ? record->handle : nullptr;
}

HWND LockedWindows::LastFocusIn(HWND window) const {
    const WindowRecord* record = Find(window);
    HWND last = record ? record->lastFocus : nullptr;
    // Climbs from the remembered window towards this one: if an edit field is disabled, its pane
    // is tried next. A climb that arrives at `window` itself means that nothing inside can have
    // the focus.
    while (last && last != window && !IsUsable(last)) {
        const WindowRecord* unusable = Find(last);
        last = unusable ? unusable->parent : nullptr;
    }
    return last != window ? last : nullptr;
}

POINT LockedWindows::ClientOrigin(HWND window) const {
    POINT origin;
    for (const WindowRecord* record = Find(window); record; record = Find(record->parent)) {
        const RECT frame = FrameOf(*record);
        origin.x += record->rectangle.left + frame.left;
        origin.y += record->rectangle.top + frame.top;
        if (!record->parent) break;
    }
    return origin;
}

RECT FrameOf(const WindowRecord& record) {
    // The frame of a window with a caption is the screen's business.
    const bool captioned = !record.parent && (record.style & WS_CAPTION) == WS_CAPTION;
    // WS_CAPTION includes the bit of WS_BORDER, so without the test a captioned top-level window
    // would get a border here too.
    const int edge = (record.exStyle & WS_EX_CLIENTEDGE ? GetSystemMetrics(SM_CXEDGE) : 0) +
                     (record.style & WS_BORDER && !captioned ? GetSystemMetrics(SM_CXBORDER) : 0);
    // Scroll bars take from the right and the bottom only. With an edge of 2 on both sides, a
    // width of 100 leaves 96 for the client area.
    return {edge, edge, edge + (record.style & WS_VSCROLL ? GetSystemMetrics(SM_CXVSCROLL) : 0),
            edge + (record.style & WS_HSCROLL ? GetSystemMetrics(SM_CYHSCROLL) : 0)};
}

RECT ClientRectOf(const WindowRecord& record) {
    const RECT frame = FrameOf(record);
    const RECT& rect = record.rectangle;
    return {0, 0, std::max(rect.right - rect.left - frame.left - frame.right, 0),
            std::max(rect.bottom - rect.top - frame.top - frame.bottom, 0)};
}

std::vector<HWND> ChildrenOf(HWND window) {
    const LockedWindows windows;
    const WindowRecord* record = windows.Find(window);
    return record ? record->children : std::vector<HWND>();
}

std::wstring TextOf(HWND window) {
    const LockedWindows windows;
    const WindowRecord* record = windows.Find(window);
    return record ? record->text : std::wstring();
}

HICON IconOf(HWND window, int kind) {
    const LockedWindows windows;
    const WindowRecord* record = windows.Find(window);
    if (!record) return nullptr;
    // `kind` is the index itself, so it must be ICON_SMALL or ICON_BIG.
    const HICON own = record->icons[static_cast<std::size_t>(kind)];
    const WNDCLASSEXW& description = record->windowClass->description;
    return own ? own : kind == ICON_SMALL ? description.hIconSm : description.hIcon;
}

LRESULT CopyText(std::wstring_view text, std::size_t room, LPWSTR target) {
    // With no room, `room - 1` below would wrap round to a huge number.
    if (room == 0 || !target) return 0;
    const std::size_t length = text.copy(target, room - 1);
    target[length] = 0;
    return static_cast<LRESULT>(length);
}
