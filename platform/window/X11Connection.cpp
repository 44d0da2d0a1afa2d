/*
 * Joins one thread's windows to an X display, in both directions. What the layer tells is looked
 * up by HWND and passed to an X11Window; what the display tells is looked up by X id and becomes
 * injected input, a change of the active window or a posted WM_CLOSE. ReadEvents settles
 * clipboard, keyboard mapping and exposure at once and queues the rest in events_, which
 * Events::Next handles when the message loop asks. Focus takes several steps, because the display
 * answers later: wantsFocus_ holds a window that is not viewable yet, focus_ the one that has the
 * keyboard.
 */
#include "platform/window/X11Connection.h"

#include <X11/Xatom.h>
#include <X11/Xlib.h>
#include <X11/cursorfont.h>
#include <algorithm>

#include "platform/system/Thread.h"
#include "platform/window/Input.h"
#include "platform/window/WindowRecord.h"

namespace {

// A window may be gone on the display before the request about it arrives: no reason to end the process.
int IgnoreError(Display*, XErrorEvent*) {
    return 0;
}

// The thread's display. `lost` once the connection has broken: Xlib then only fails.
struct ThreadDisplay {
    std::unique_ptr<X11Connection> connection;
    bool tried = false;
    bool lost = false;
};
thread_local ThreadDisplay* current = nullptr;

// Xlib calls this in place of ending the process when the connection breaks. `lost` points into
// the thread's ThreadDisplay, which therefore has to outlive the display. The descriptor is no
// longer watched, as a broken one would keep waking the thread.
void ForgetDisplay(Display*, void* lost) {
    *static_cast<bool*>(lost) = true;
    ThreadQueue::Current().WatchDescriptor(-1, nullptr);
}

Display* OpenDisplay(bool& lost) {
    // Xlib's locking and handlers belong to the whole process, so the first thread sets them up,
    // before any display is opened here, and others wait for the static to be ready.
    static const bool handlersSet = [] {
        XInitThreads();
        XSetErrorHandler(&IgnoreError);
        XSetIOErrorHandler([](Display*) { return 0; });
        return true;
    }();
    Display* display = handlersSet ? XOpenDisplay(nullptr) : nullptr;
    if (!display) return nullptr;
    const int screen = DefaultScreen(display);
    const Visual* visual = DefaultVisual(display, screen);
    const bool usable =
        DefaultDepth(display, screen) >= 24 && visual->red_mask == 0xFF0000 && visual->blue_mask == 0xFF;
    // Pixels have to be laid out as 0xRRGGBB. Any other screen counts as no display at all.
    if (!usable) {
        XCloseDisplay(display);
        return nullptr;
    }
    XSetIOErrorExitHandler(display, &ForgetDisplay, &lost);
    return display;
}

struct NamedCursor {
    LPCWSTR name;
    unsigned shape;
};
const NamedCursor namedCursors[] = {{IDC_ARROW, XC_left_ptr},
                                    {IDC_IBEAM, XC_xterm},
                                    {IDC_WAIT, XC_watch},
                                    {IDC_SIZEWE, XC_sb_h_double_arrow}};

// The dialog that a disabled window waits for, which may wait for another one; the window itself when it is
// enabled, null when nothing can be used.
HWND AskedInstead(const LockedWindows& windows, HWND window) {
    // Follows the chain of owners downwards: if a main window is disabled for dialog A, and A for
    // a message box B, the result is B. A disabled dialog that leads nowhere yields null, and the
    // search goes on with the next window.
    const WindowRecord* record = windows.Find(window);
    if (!record || !(record->style & WS_DISABLED)) return window;
    for (const HWND other : windows.TopLevel()) {
        const WindowRecord& candidate = *windows.Find(other);
        // Visible windows that must not be activated, such as popups with WS_EX_NOACTIVATE, are no
        // dialogs to wait for.
        const bool isDialog = candidate.style & WS_VISIBLE && !(candidate.exStyle & WS_EX_NOACTIVATE);
        const HWND asked = candidate.owner == window && isDialog ? AskedInstead(windows, other) : nullptr;
        if (asked) return asked;
    }
    return nullptr;
}

// The temporary LockedWindows lasts only for the search, so the caller no longer holds it when it
// activates the result.
HWND AskedInstead(HWND window) {
    return AskedInstead(LockedWindows(), window);
}

}  // namespace

X11Connection* X11Connection::Current() {
    if (!current) {
        // The callback at the thread's end owns this record; the pointer itself destroys nothing.
        current = std::make_unique<ThreadDisplay>().release();
        AtThreadEnd([] { std::unique_ptr<ThreadDisplay>(std::exchange(current, nullptr)); });
    }
    if (!current->tried) {
        // Noted before the attempt, so a thread without a display does not try again on each call.
        current->tried = true;
        if (Display* display = OpenDisplay(current->lost))
            current->connection = std::make_unique<X11Connection>(display);
    }
    // A lost connection is hidden from callers, but the object stays until the thread ends.
    return current->lost ? nullptr : current->connection.get();
}

void X11Connection::Closer::operator()(Display* display) const {
    XCloseDisplay(display);
}

// display_ is declared first and so is closed last, after the windows, the clipboard and the
// keyboard that use it.
X11Connection::X11Connection(Display* display) : display_(display), keyboard_(display), clipboard_(display) {
    ThreadQueue& queue = ThreadQueue::Current();
    queue.AddFirstSource(eventSource_);
    queue.AddSource(pictureSource_);
    queue.WatchDescriptor(ConnectionNumber(display), [this] {
        ReadEvents();
        ShowPictures();  // a thread that waits for something else does not leave its windows blank
    });
}

// Runs before the members go, so the queue cannot call a source or the watcher while they are
// being destroyed.
X11Connection::~X11Connection() {
    ThreadQueue& queue = ThreadQueue::Current();
    queue.WatchDescriptor(-1, nullptr);
    queue.RemoveSource(eventSource_);
    queue.RemoveSource(pictureSource_);
}

SIZE X11Connection::ScreenSize() const {
    const int screen = DefaultScreen(display_.get());
    return {DisplayWidth(display_.get(), screen), DisplayHeight(display_.get(), screen)};
}

X11Window* X11Connection::Find(HWND window) const {
    const auto found = std::ranges::find(windows_, window, &X11Window::Handle);
    return found == windows_.end() ? nullptr : found->get();
}

X11Window* X11Connection::Find(unsigned long id) const {
    const auto found = std::ranges::find(windows_, id, &X11Window::Id);
    return found == windows_.end() ? nullptr : found->get();
}

// --- what the layer tells ---

void X11Connection::WindowChanged(HWND topLevel) {
    X11Window* window = Find(topLevel);
    // A window is created on the display only when it is first visible. It then needs the current
    // cursor, since ShowCursor reached only the windows that existed at the time.
    if (!window) {
        if (!IsWindowVisible(topLevel)) return;
        window = windows_.emplace_back(std::make_unique<X11Window>(display_.get(), topLevel)).get();
        SetCursorOf(*window);
    }
    const X11Window* owner = Find(GetWindow(topLevel, GW_OWNER));
    window->Update(owner ? owner->Id() : 0);
}

void X11Connection::WindowDestroyed(HWND topLevel) {
    std::erase_if(windows_, [topLevel](const auto& window) { return window->Handle() == topLevel; });
    // Requests wait in Xlib's buffer; without the flush the window could stay on the screen while
    // the thread is idle.
    XFlush(display_.get());
}

void X11Connection::FocusChanged(HWND topLevel) {
    if (const X11Window* window = Find(topLevel)) TakeFocus(*window);
}

void X11Connection::ShowCursor(HCURSOR cursor) {
    cursor_ = cursor;
    for (const auto& window : windows_) SetCursorOf(*window);
    XFlush(display_.get());
}

// Compares handles with the system's own cursors. One that is not in the table leaves the window's
// previous cursor in place.
void X11Connection::SetCursorOf(const X11Window& window) const {
    for (const NamedCursor& known : namedCursors) {
        if (cursor_ != LoadCursorW(nullptr, known.name)) continue;
        const Cursor cursor = XCreateFontCursor(display_.get(), known.shape);
        XDefineCursor(display_.get(), window.Id(), cursor);
        // Only the name is given up: the X server keeps the cursor as long as a window uses it.
        XFreeCursor(display_.get(), cursor);
    }
}

void X11Connection::PictureChanged(HWND topLevel, const RECT& area) {
    if (X11Window* window = Find(topLevel)) window->PictureChanged(area);
}

void X11Connection::ShowPictures() {
    for (const auto& window : windows_) window->ShowPicture();
    XFlush(display_.get());
}

// --- what people do ---

bool X11Connection::Events::HasAny() {
    connection.ReadEvents();
    return !connection.events_.empty();
}

// Works by side effect: handled events inject input, which the input's source hands out when it is
// asked next.
bool X11Connection::Events::Next(MSG&, const MessageFilter&, bool) {
    connection.ReadEvents();
    while (!connection.events_.empty()) {
        // Taken off the queue before it is handled, because SetActiveWindow sends messages, and a
        // message loop run by their receiver could come back here.
        const auto event = std::move(connection.events_.front());
        connection.events_.pop_front();
        connection.Handle(*event);
    }
    return false;  // the input's own source has the messages
}

bool X11Connection::Pictures::HasAny() {
    // Being asked is the occasion to draw; there is never a message to report.
    connection.ShowPictures();
    return false;
}

bool X11Connection::Pictures::Next(MSG&, const MessageFilter&, bool) {
    return HasAny();
}

// Handles what calls no window and keeps the rest for the message loop.
void X11Connection::ReadEvents() {
    // XPending also counts events that Xlib read while it waited for some reply. The descriptor
    // does not become readable for those, which is why Events reads as well as the watcher.
    while (XPending(display_.get()) > 0) {
        auto event = std::make_unique<XEvent>();
        XNextEvent(display_.get(), event.get());
        // The input method comes first and may swallow a key press, such as a dead key that waits
        // for its letter.
        if (XFilterEvent(event.get(), 0) || clipboard_.Handle(*event)) continue;
        if (event->type == MappingNotify) {
            XRefreshKeyboardMapping(&event->xmapping);
        } else if (event->type == Expose) {
            // Turns a size into exclusive edges: 30 by 40 pixels at (10, 20) become {10, 20, 40,
            // 60}.
            const XExposeEvent& area = event->xexpose;
            if (X11Window* window = Find(area.window))
                window->PictureChanged({area.x, area.y, area.x + area.width, area.y + area.height});
        } else {
            events_.push_back(std::move(event));
        }
    }
}

void X11Connection::Handle(XEvent& event) {
    X11Window* window = Find(event.xany.window);
    // The event may have waited in the queue while its window was destroyed.
    if (!window) return;
    const HWND handle = window->Handle();
    switch (event.type) {
        case KeyPress:
        case KeyRelease:
            for (const KeyInput& input : keyboard_.Translate(event)) InjectKey(input);
            break;
        case ButtonPress:
        case ButtonRelease: HandleButton(event, *window); break;
        case MotionNotify:
            InjectMouse({.message = WM_MOUSEMOVE,
                         .point = window->OnScreen(event.xmotion.x, event.xmotion.y),
                         .wheel = 0,
                         .topLevel = handle});
            break;
        case FocusIn:
        case FocusOut: HandleFocus(event, *window); break;
        case ConfigureNotify: window->TakeOverPlace(); break;
        case LeaveNotify:  // a window manager moves the window, say; lists and menus would stay open over it
            if (event.xcrossing.mode == NotifyGrab) ReleaseCapture();
            break;
        case MapNotify:
            // Second half of a TakeFocus that came before the window was viewable.
            if (wantsFocus_ == window->Id()) TakeFocus(*window);
            break;
        case ClientMessage:
            // A disabled window waits for a dialog, so a wish to close it is dropped.
            if (IsWindowEnabled(handle))
                PostMessageW(handle, WM_CLOSE, 0, 0);  // the only protocol that is announced
            break;
        default: break;
    }
}

void X11Connection::HandleButton(const XEvent& event, const X11Window& window) {
    struct Button {
        UINT down;
        UINT up;
        int wheel;
    };
    // Indexed by X's button number less one. Numbers 4 to 7 are steps of the wheel: pressing 5
    // gives WM_MOUSEWHEEL with -WHEEL_DELTA, and its release finds 0 as the message and is left
    // out, so a step counts once.
    constexpr Button buttons[] = {
        {WM_LBUTTONDOWN, WM_LBUTTONUP, 0}, {WM_MBUTTONDOWN, WM_MBUTTONUP, 0},
        {WM_RBUTTONDOWN, WM_RBUTTONUP, 0}, {WM_MOUSEWHEEL, 0, WHEEL_DELTA},
        {WM_MOUSEWHEEL, 0, -WHEEL_DELTA},  {WM_MOUSEHWHEEL, 0, -WHEEL_DELTA},
        {WM_MOUSEHWHEEL, 0, WHEEL_DELTA},
    };
    const XButtonEvent& press = event.xbutton;
    if (press.button < 1 || press.button > std::size(buttons)) return;
    const Button& button = buttons[press.button - 1];
    const UINT message = event.type == ButtonPress ? button.down : button.up;
    if (message == 0) return;
    const MouseInput input{.message = message,
                           .point = window.OnScreen(press.x, press.y),
                           .wheel = button.wheel,
                           .topLevel = window.Handle()};
    // Without a window manager nobody else moves the focus on a click. This comes before the click
    // is injected, and a disabled window passes the focus to its dialog.
    if (event.type == ButtonPress && !HasWindowManager()) FocusChanged(AskedInstead(window.Handle()));
    InjectMouse(input);
}

void X11Connection::HandleFocus(const XEvent& event, const X11Window& window) {
    const XFocusChangeEvent& change = event.xfocus;
    // Whoever grabs the keyboard, as a window manager does for Alt+Tab, also gets the releases of its keys.
    if (event.type == FocusOut && change.mode == NotifyGrab)
        for (const KeyInput& input : keyboard_.ReleaseAll()) InjectKey(input);
    // A grab moves the keyboard for a moment only, and the pointer alone does not make a window the active
    // one.
    if (change.mode == NotifyGrab || change.mode == NotifyUngrab || change.detail >= NotifyPointer) return;
    // The event may be old: a window that was focused between two others should not hear of it.
    Window now = 0;
    int revert = 0;
    // Asks the display for the present state, which costs a round trip but shows whether the event
    // is outdated.
    XGetInputFocus(display_.get(), &now, &revert);
    const HWND handle = window.Handle();
    if (event.type == FocusIn) {
        if (now != window.Id()) return;
        // Set before SetActiveWindow, so that a TakeFocus for this window in the course of it
        // returns at once.
        focus_ = now;
        keyboard_.FocusOn(now);
        SetActiveWindow(AskedInstead(handle));
        return;
    }
    // Between two windows of this connection the FocusIn of the other does the work; keys stay
    // held and nothing is deactivated in between.
    if (Find(now)) return;  // which will hear of it
    focus_ = 0;
    if (GetActiveWindow() != handle) return;
    // From here on the releases go to another program, and without these the keys would seem held
    // for good.
    for (const KeyInput& input : keyboard_.ReleaseAll()) InjectKey(input);
    ReleaseCapture();
    SetFocus(nullptr);
}

void X11Connection::TakeFocus(const X11Window& window) {
    if (window.IsPopup() || focus_ == window.Id()) return;
    Display* display = display_.get();
    focus_ = 0;  // until the display tells: the window that has it may ask for it again before that
    wantsFocus_ = window.Id();
    XWindowAttributes attributes;
    // X refuses the focus to a window that is not viewable. wantsFocus_ stays set then, and
    // MapNotify tries again.
    if (!XGetWindowAttributes(display, window.Id(), &attributes) || attributes.map_state != IsViewable)
        return;
    wantsFocus_ = 0;
    // With a window manager the focus is its decision, so it is only asked, by a message to the
    // root window; without one the window is raised and focused directly.
    if (!HasWindowManager()) {
        XRaiseWindow(display, window.Id());
        XSetInputFocus(display, window.Id(), RevertToPointerRoot, CurrentTime);
        return;
    }
    XEvent request{};
    request.xclient.type = ClientMessage;
    request.xclient.window = window.Id();
    request.xclient.message_type = XInternAtom(display, "_NET_ACTIVE_WINDOW", False);
    request.xclient.format = 32;
    request.xclient.data.l[0] = 1;  // an application asks
    XSendEvent(display, DefaultRootWindow(display), False, SubstructureRedirectMask | SubstructureNotifyMask,
               &request);
}

// Looks for the property that window managers following the EWMH standard set on the root window;
// size stays 0 without it. Read anew each time, as a window manager may start or end meanwhile.
bool X11Connection::HasWindowManager() const {
    Display* display = display_.get();
    Atom type = 0;
    int bits = 0;
    unsigned long size = 0;
    unsigned long left = 0;
    unsigned char* data = nullptr;
    XGetWindowProperty(display, DefaultRootWindow(display),
                       XInternAtom(display, "_NET_SUPPORTING_WM_CHECK", False), 0, 1, False, XA_WINDOW, &type,
                       &bits, &size, &left, &data);
    if (data) XFree(data);
    return size != 0;
}
