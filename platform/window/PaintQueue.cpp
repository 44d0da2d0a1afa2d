/*
 * Collects what is invalid in a thread's windows, one merged entry per window, and makes up
 * WM_PAINT messages from the entries when asked. Painting code gets an entry by Take, which
 * removes it. PaintingWindow brackets the handling of a message: an entry still there at the end
 * is dropped, unless Add has renewed it meanwhile.
 */
#include "platform/window/PaintQueue.h"

#include <algorithm>

#include "platform/window/InputQueue.h"
#include "platform/window/Rect.h"
#include "platform/window/Timer.h"
#include "platform/window/WindowThread.h"

std::optional<PaintRequest> TakePaintRequest(HWND window) {
    return WindowThread::Current().painting.Take(window);
}

void PaintQueue::Add(HWND window, const PaintRequest& request) {
    const auto entry = std::find_if(entries_.begin(), entries_.end(),
                                    [&](const Entry& entry) { return entry.window == window; });
    if (entry == entries_.end()) {
        entries_.push_back({window, request, false});
        return;
    }
    // The union is the bounding rectangle: {0,0,10,10} and {30,30,40,40} become {0,0,40,40}. Flags
    // add up and are not withdrawn.
    UnionRect(&entry->request.area, &entry->request.area, &request.area);
    entry->request.erase |= request.erase;
    entry->request.frame |= request.frame;
    // An invalidation during the window's own painting thus survives EndMessage and leads to
    // another WM_PAINT.
    entry->asked = false;
}

std::optional<PaintRequest> PaintQueue::Take(HWND window) {
    const PaintRequest* found = Find(window);
    if (!found) return {};
    // Copied first, because found points into the vector that is erased from next.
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
    // The |= keeps the marks of other windows whose painting is still under way.
    for (Entry& entry : entries_) entry.asked |= entry.window == window;
}

void PaintQueue::EndMessage(HWND window) {
    std::erase_if(entries_, [window](const Entry& entry) { return entry.window == window && entry.asked; });
}

bool PaintQueue::HasAny() {
    // Entries of windows hidden since they were added are forgotten here.
    std::erase_if(entries_, [](const Entry& entry) { return !IsWindowVisible(entry.window); });
    return !entries_.empty();
}

bool PaintQueue::Next(MSG& message, const MessageFilter& filter, bool) {
    if (!HasAny()) return false;
    // Stops at the first entry that passes the filter. The entry stays whether or not the message
    // is to be removed; Take or EndMessage clears it.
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
