/*
 * Passes a window's messages from its newest subclass down to the class's procedure. Each step
 * finds its successor afresh by serial number, so subclasses may be set or removed while a message
 * is under way. A list of running calls for each thread tells DefSubclassProc how far the message
 * has come.
 */
#include "platform/window/Subclass.h"

#include <algorithm>
#include <atomic>
#include <limits>

#include "platform/window/WindowCall.h"
#include "platform/window/WindowRecord.h"

namespace {

// A message on its way through a window's subclasses, one for each that is running on this thread.
struct RunningSubclass {
    HWND window;
    std::uint64_t serial;
    RunningSubclass* outer;
};

// Head of a list whose entries live on the stack of the calls they describe.
thread_local RunningSubclass* innermost = nullptr;
thread_local Subclass forNextWindow;  // without procedure: none

// Starts at 1, so that no subclass is older than 0.
std::uint64_t NextSerial() {
    static std::atomic<std::uint64_t> last{0};
    return ++last;
}

// Calls the newest subclass that is older than `serial`, or the class's procedure.
LRESULT CallOlderThan(std::uint64_t serial, HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    // A copy, because the record's list may change once the lock is released; the procedures run
    // without it.
    Subclass next;
    WNDPROC procedure = nullptr;
    {
        const LockedWindows windows;
        const WindowRecord* record = windows.Find(window);
        if (!record) return 0;
        // The last match wins. SetWindowSubclass appends with growing numbers, so of 3, 5 and 8, a
        // call for 8 finds 5.
        for (const Subclass& subclass : record->subclasses) {
            if (subclass.serial < serial) next = subclass;
        }
        procedure = record->procedure;
    }
    if (!next.procedure) return procedure(window, message, wParam, lParam);

    struct Running : RunningSubclass {
        Running(HWND window, std::uint64_t serial) : RunningSubclass{window, serial, innermost} {
            innermost = this;
        }
        // Unlinks the entry even when the procedure leaves by an exception.
        ~Running() { innermost = outer; }
    } const running(window, next.serial);
    return next.procedure(window, message, wParam, lParam, next.id, next.reference);
}

}  // namespace

LRESULT CallProcedures(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    return CallOlderThan(std::numeric_limits<std::uint64_t>::max(), window, message, wParam, lParam);
}

LRESULT DefSubclassProc(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    // The innermost entry for this window counts, since a procedure may send messages to other
    // windows in between. Without an entry, 0 leads straight to the class's procedure.
    for (const RunningSubclass* running = innermost; running; running = running->outer) {
        if (running->window == window) return CallOlderThan(running->serial, window, message, wParam, lParam);
    }
    return CallOlderThan(0, window, message, wParam, lParam);
}

BOOL SetWindowSubclass(HWND window, SUBCLASSPROC procedure, std::uintptr_t id, std::uintptr_t reference) {
    const LockedWindows windows;
    WindowRecord* record = windows.Find(window);
    if (!record || !procedure) return FALSE;
    const auto same = std::find_if(
        record->subclasses.begin(), record->subclasses.end(),
        [&](const Subclass& subclass) { return subclass.procedure == procedure && subclass.id == id; });
    if (same != record->subclasses.end()) {
        // Keeps the serial, and with it the place in the order.
        same->reference = reference;
    } else {
        record->subclasses.push_back({procedure, id, reference, NextSerial()});
    }
    return TRUE;
}

BOOL RemoveWindowSubclass(HWND window, SUBCLASSPROC procedure, std::uintptr_t id) {
    const LockedWindows windows;
    WindowRecord* record = windows.Find(window);
    // A running procedure may remove itself and still hand the message on: its serial stays in the
    // running entry.
    return record && std::erase_if(record->subclasses, [&](const Subclass& subclass) {
                         return subclass.procedure == procedure && subclass.id == id;
                     }) != 0;
}

std::vector<Subclass> TakeSubclassOfNextWindow() {
    // Emptied on taking, so that one window at most gets it.
    const Subclass subclass = std::exchange(forNextWindow, {});
    if (!subclass.procedure) return {};
    return {subclass};
}

SubclassNextWindow::SubclassNextWindow(SUBCLASSPROC procedure, std::uintptr_t id, std::uintptr_t reference) {
    forNextWindow = {procedure, id, reference, NextSerial()};
}

SubclassNextWindow::~SubclassNextWindow() {
    forNextWindow = {};
}
