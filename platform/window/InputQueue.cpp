/*
 * Turns raw keyboard and mouse events into window messages. Add numbers and stores the events;
 * Next walks them in that order, lets MessageOf work out window, message and parameters, and takes
 * out the first that passes the filter. Remember runs only once an event has left the queue, so
 * MessageOf still sees the key states and the last press from before it. Events that no window
 * wants are dropped on the way, but still update the key states.
 */
#include "platform/window/InputQueue.h"

#include <algorithm>
#include <cstdlib>

#include "platform/window/HitTest.h"
#include "platform/window/Timer.h"
#include "platform/window/WindowCall.h"
#include "platform/window/WindowThread.h"

namespace {

constexpr DWORD doubleClickTime = 500;
constexpr int doubleClickDistance = 4;

// The button that a mouse message is about, and what it does.
struct ButtonMessage {
    UINT message;
    UINT button;
    bool down;
    UINT flag;
    UINT doubleClick;
};
constexpr ButtonMessage buttonMessages[] = {
    {WM_LBUTTONDOWN, VK_LBUTTON, true, MK_LBUTTON, WM_LBUTTONDBLCLK},
    {WM_LBUTTONUP, VK_LBUTTON, false, MK_LBUTTON, 0},
    {WM_RBUTTONDOWN, VK_RBUTTON, true, MK_RBUTTON, WM_RBUTTONDBLCLK},
    {WM_RBUTTONUP, VK_RBUTTON, false, MK_RBUTTON, 0},
    {WM_MBUTTONDOWN, VK_MBUTTON, true, MK_MBUTTON, WM_MBUTTONDBLCLK},
    {WM_MBUTTONUP, VK_MBUTTON, false, MK_MBUTTON, 0},
};

const ButtonMessage* ButtonOf(const MouseInput& input) {
    const auto found =
        std::find_if(std::begin(buttonMessages), std::end(buttonMessages),
                     [&](const ButtonMessage& button) { return button.message == input.message; });
    return found == std::end(buttonMessages) ? nullptr : found;
}

bool IsWheel(const MouseInput& input) {
    return input.message == WM_MOUSEWHEEL || input.message == WM_MOUSEHWHEEL;
}

LPARAM Place(POINT point) {
    return MAKELPARAM(point.x, point.y);
}

bool WantsDoubleClicks(HWND window) {
    const LockedWindows windows;
    const WindowRecord* record = windows.Find(window);
    return record && record->windowClass->description.style & CS_DBLCLKS;
}

// A press in a window that is not the active one makes it so.
void ActivateWindowOf(HWND window) {
    const HWND topLevel = GetAncestor(window, GA_ROOT);
    const bool takesFocus = !(GetWindowLongPtrW(topLevel, GWL_EXSTYLE) & WS_EX_NOACTIVATE);
    if (takesFocus && topLevel != GetActiveWindow()) SetActiveWindow(topLevel);
}

}  // namespace

void InputQueue::Add(const KeyInput& input) {
    events_.push_back({++lastNumber_, WindowTime(), input});
}

void InputQueue::Add(const MouseInput& input) {
    // Only moves that directly follow each other are merged, so one before a press keeps its
    // place. The new move has a new number, so a walk in Next that has passed the old one still
    // finds it.
    if (input.message == WM_MOUSEMOVE && !events_.empty()) {
        const auto* last = std::get_if<MouseInput>(&events_.back().input);
        if (last && last->message == WM_MOUSEMOVE) events_.pop_back();  // only where it is now matters
    }
    events_.push_back({++lastNumber_, WindowTime(), input});
}

// Windows are asked on the way, so the queue may be another one after each event that is looked at.
bool InputQueue::Next(MSG& message, const MessageFilter& filter, bool remove) {
    for (std::uint64_t seen = 0;;) {
        const auto isNext = [&](const Event& event) { return event.number > seen; };
        const auto next = std::find_if(events_.begin(), events_.end(), isNext);
        if (next == events_.end()) return false;
        // A copy, since MessageOf can run window code that adds or takes events, which would
        // invalidate a reference into the queue.
        const Event event = *next;
        seen = event.number;

        std::optional<MSG> made =
            std::visit([this](const auto& input) { return MessageOf(input); }, event.input);
        if (made) {
            made->time = event.time;
            // An event that does not match stays in the queue for a call with another filter.
            if (!filter.Matches(*made)) continue;
            message = *made;
            if (!remove) return true;
        }
        // Searched by number, as positions may have shifted. When nothing is erased, a nested call
        // has already taken the event, and it must not be delivered twice.
        if (std::erase_if(events_, [&](const Event& other) { return other.number == seen; }) == 0) continue;
        // Without a message the window is null, but a dropped release still ends the held state.
        std::visit([&](const auto& input) { Remember(input, made.value_or(MSG())); }, event.input);
        if (made) return true;
    }
}

// A release goes nowhere when its press went to a modal dialog or a menu that has closed since.
bool InputQueue::HasLostItsPress(UINT key) const {
    const HWND topLevel = keys_[key].topLevel;
    return topLevel && !IsWindowVisible(topLevel);
}

void InputQueue::Remember(UINT key, bool down, HWND window) {
    keys_[key] = {down, down ? GetAncestor(window, GA_ROOT) : nullptr};
}

std::optional<MSG> InputQueue::MessageOf(const KeyInput& input) {
    if (!input.down && HasLostItsPress(input.key)) return {};
    const HWND window = keyboardCapture ? keyboardCapture : GetFocus();
    if (!window) return {};
    // Alt's own press counts although it is not held yet. With Ctrl held as well, as for AltGr,
    // the key stays an ordinary one.
    const bool withAlt = (IsHeld(VK_MENU) || input.key == VK_MENU) && !IsHeld(VK_CONTROL);
    const UINT message =
        input.down ? (withAlt ? WM_SYSKEYDOWN : WM_KEYDOWN) : (withAlt ? WM_SYSKEYUP : WM_KEYUP);
    // Bit 30 says that the key was down before, bit 31 that this is a release. The type is
    // unsigned, so bit 31 does not spread into the character above: a repeated 'a' gives
    // 0x6140000001.
    const DWORD flags = 1 | (IsHeld(input.key) ? 1U << 30 : 0) | (input.down ? 0 : 1U << 31);
    return MSG{.hwnd = window,
               .message = message,
               .wParam = input.key,
               .lParam = static_cast<LPARAM>(input.character) << 32 | flags,
               .time = 0,
               .pt = CursorPosition()};
}

void InputQueue::Remember(const KeyInput& input, const MSG& message) {
    const bool repeats = input.down && IsHeld(input.key);  // what got the first press decides
    if (!repeats) Remember(input.key, input.down, message.hwnd);
}

WPARAM InputQueue::HeldButtons(const MouseInput& input) const {
    UINT flags = (IsHeld(VK_SHIFT) ? MK_SHIFT : 0) | (IsHeld(VK_CONTROL) ? MK_CONTROL : 0);
    for (const ButtonMessage& button : buttonMessages) {
        // The key states do not include this input yet. When the held left button is released, its
        // press entry sets MK_LBUTTON and the release entry, which must come later in the table,
        // clears it.
        const bool changes = button.message == input.message;
        if (button.down && (changes || IsHeld(button.button))) flags |= button.flag;
        if (!button.down && changes) flags &= ~button.flag;
    }
    return flags;
}

// The limits are inclusive, the distance for x and y separately. The unsigned difference stays
// right when the clock wraps. The class is asked last, so windows are locked only when all else
// matches.
bool InputQueue::IsDoubleClick(UINT button, HWND window, POINT point, DWORD time) const {
    return lastPress_.button == button && lastPress_.window == window &&
           time - lastPress_.time <= doubleClickTime &&
           std::abs(point.x - lastPress_.point.x) <= doubleClickDistance &&
           std::abs(point.y - lastPress_.point.y) <= doubleClickDistance && WantsDoubleClicks(window);
}

std::optional<MSG> InputQueue::MessageOf(const MouseInput& input) {
    const ButtonMessage* button = ButtonOf(input);
    if (button && !button->down && HasLostItsPress(button->button)) return {};

    MSG message{.hwnd = nullptr,
                .message = input.message,
                .wParam = HeldButtons(input),
                .lParam = Place(input.point),
                .time = 0,
                .pt = input.point};
    // The capture window counts as hit in its client area without being asked, so its coordinates
    // can be negative or beyond its size.
    const Hit hit = capture ? Hit{capture, HTCLIENT} : HitTest(input.topLevel, input.point);
    if (!hit.window) return {};
    message.hwnd = hit.window;
    if (IsWheel(input)) {
        message.wParam = MAKEWPARAM(static_cast<int>(message.wParam), input.wheel);
        return message;
    }
    if (button && button->down && IsDoubleClick(button->button, hit.window, input.point, WindowTime())) {
        message.message = button->doubleClick;
    }
    if (hit.code == HTCLIENT) {
        POINT point = input.point;
        ScreenToClient(hit.window, &point);
        message.lParam = Place(point);
    } else {
        // The non-client messages have the same order: WM_LBUTTONDOWN, 0x201, becomes
        // WM_NCLBUTTONDOWN, 0xA1. Their lParam stays in screen coordinates.
        message.message += WM_NCMOUSEMOVE - WM_MOUSEMOVE;
        message.wParam = static_cast<WPARAM>(hit.code);
    }
    return message;
}

void InputQueue::Remember(const MouseInput& input, const MSG& message) {
    const ButtonMessage* button = ButtonOf(input);
    if (button) {
        Remember(button->button, button->down, message.hwnd);
        if (button->down) {
            // A double click in the client area clears the last press, so a third quick press
            // starts a new pair.
            const bool doubled = message.message == button->doubleClick;
            lastPress_ = doubled ? Press() : Press{button->button, message.hwnd, input.point, WindowTime()};
        }
    }
    if (!message.hwnd || capture || IsWheel(input)) return;
    // This happens before Next returns the press, so the window is activated before it handles the
    // click.
    if (button && button->down) ActivateWindowOf(message.hwnd);
    // Non-client messages lie below WM_MOUSEFIRST and carry the hit code in wParam.
    const bool client = message.message >= WM_MOUSEFIRST;
    const int hit = client ? static_cast<int>(HTCLIENT) : static_cast<int>(message.wParam);
    CallWindow(message.hwnd, WM_SETCURSOR, reinterpret_cast<WPARAM>(message.hwnd),
               MAKELPARAM(hit, static_cast<int>(input.message)));
}
