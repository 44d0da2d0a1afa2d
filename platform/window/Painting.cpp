#include "platform/window/Painting.h"

#include <algorithm>

#include "platform/window/PaintQueue.h"
#include "platform/window/Rect.h"
#include "platform/window/Screen.h"
#include "platform/window/WindowCall.h"
#include "platform/window/WindowThread.h"

namespace {

// What an invalidation asks of the window; nothing for one that nobody sees.
std::optional<PaintRequest> RequestFor(HWND window, const RECT* rect, UINT flags) {
    const LockedWindows windows;
    const WindowRecord* record = windows.Find(window);
    if (!record || !windows.IsVisible(window)) return {};
    PaintRequest request{
        .area = ClientRectOf(*record), .erase = (flags & RDW_ERASE) != 0, .frame = (flags & RDW_FRAME) != 0};
    if (rect) IntersectRect(&request.area, &request.area, rect);
    if (IsRectEmpty(&request.area) && !request.frame) return {};
    return request;
}

void Invalidate(HWND window, const RECT* rect, UINT flags) {
    if (const auto request = RequestFor(window, rect, flags))
        WindowThread::Current().painting.Add(window, *request);
    if (!(flags & RDW_ALLCHILDREN)) return;
    for (const HWND child : ChildrenOf(window)) Invalidate(child, nullptr, flags);
}

void PaintNow(HWND window) {
    if (WindowThread::Current().painting.Find(window)) CallWindow(window, WM_PAINT, 0, 0);
    for (const HWND child : ChildrenOf(window)) PaintNow(child);
}

bool IsVisible(HWND window) {
    return LockedWindows().IsVisible(window);
}

}  // namespace

void PaintQueue::Add(HWND window, const PaintRequest& request) {
    const auto entry = std::find_if(entries_.begin(), entries_.end(),
                                    [&](const Entry& entry) { return entry.window == window; });
    if (entry == entries_.end()) {
        entries_.push_back({window, request, false});
        return;
    }
    UnionRect(&entry->request.area, &entry->request.area, &request.area);
    entry->request.erase |= request.erase;
    entry->request.frame |= request.frame;
    entry->asked = false;
}

std::optional<PaintRequest> PaintQueue::Take(HWND window) {
    const PaintRequest* found = Find(window);
    if (!found) return {};
    const PaintRequest request = *found;
    std::erase_if(entries_, [window](const Entry& entry) { return entry.window == window; });
    return request;
}

const PaintRequest* PaintQueue::Find(HWND window) const {
    const auto entry = std::find_if(entries_.begin(), entries_.end(),
                                    [&](const Entry& entry) { return entry.window == window; });
    return entry == entries_.end() ? nullptr : &entry->request;
}

void PaintQueue::BeginMessage(HWND window) {
    for (Entry& entry : entries_) entry.asked |= entry.window == window;
}

void PaintQueue::EndMessage(HWND window) {
    std::erase_if(entries_, [window](const Entry& entry) { return entry.window == window && entry.asked; });
}

bool PaintQueue::HasAny() {
    std::erase_if(entries_, [](const Entry& entry) { return !IsVisible(entry.window); });
    return !entries_.empty();
}

bool PaintQueue::Next(MSG& message, const MessageFilter& filter, bool) {
    if (!HasAny()) return false;
    return std::any_of(entries_.begin(), entries_.end(), [&](const Entry& entry) {
        message = {.hwnd = entry.window,
                   .message = WM_PAINT,
                   .wParam = 0,
                   .lParam = 0,
                   .time = WindowTime(),
                   .pt = CursorPosition()};
        return filter.Matches(message);
    });
}

PaintingWindow::PaintingWindow(HWND window) : window_(window) {
    if (window_) WindowThread::Current().painting.BeginMessage(window_);
}

PaintingWindow::~PaintingWindow() {
    if (window_) WindowThread::Current().painting.EndMessage(window_);
}

BOOL RedrawWindow(HWND window, const RECT* rect, void*, UINT flags) {
    return RunOnThreadOf(window, [&] {
        if (flags & RDW_INVALIDATE) Invalidate(window, rect, flags);
        if (flags & RDW_UPDATENOW) {
            PaintNow(window);
            TheScreen().ShowPictures();
        }
    });
}

BOOL InvalidateRect(HWND window, const RECT* rect, BOOL erase) {
    return RedrawWindow(window, rect, nullptr, RDW_INVALIDATE | (erase ? RDW_ERASE : 0));
}

BOOL UpdateWindow(HWND window) {
    return RedrawWindow(window, nullptr, nullptr, RDW_UPDATENOW);
}

std::optional<PaintRequest> TakePaintRequest(HWND window) {
    return WindowThread::Current().painting.Take(window);
}

BOOL ValidateRect(HWND window, const RECT*) {
    return TakePaintRequest(window).has_value();
}

BOOL GetUpdateRect(HWND window, RECT* rect, BOOL) {
    const PaintRequest* request = WindowThread::Current().painting.Find(window);
    if (rect) *rect = request ? request->area : RECT{};
    return request != nullptr;
}
