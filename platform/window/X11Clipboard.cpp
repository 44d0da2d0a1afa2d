/*
 * Trades text with other programs through an X selection, with one hidden window as both owner and
 * receiver. The X server records only who owns the selection, so Offer keeps the text as UTF-8,
 * and Handle passes later requests to Answer, which copies it into a property of the asking
 * window. Fetch is the asking side: it waits for the SelectionNotify itself and leaves the reading
 * to ReadAnswer. ownOwner spans all threads and tells Fetch when it would be asking its own
 * process.
 */
#include "platform/window/X11Clipboard.h"

#include <X11/Xatom.h>
#include <X11/Xlib.h>
#include <atomic>
#include <memory>
#include <poll.h>

#include "platform/system/Deadline.h"
#include "platform/system/Text.h"

namespace {

// The window through which this process owns the selection, on whatever thread; 0: it does not.
std::atomic<Window> ownOwner{0};

}  // namespace

X11Clipboard::X11Clipboard(Display* display)
    : display_(display),
      window_(XCreateSimpleWindow(display, DefaultRootWindow(display), 0, 0, 1, 1, 0, 0, 0)),
      selection_(XInternAtom(display, "CLIPBOARD", False)),
      utf8_(XInternAtom(display, "UTF8_STRING", False)),
      property_(XInternAtom(display, "CLIPBOARD_TEXT", False)) {}

X11Clipboard::~X11Clipboard() {
    // Clears the record only while it still names this window: another thread may have offered
    // text since, and its claim must stay.
    Window owner = window_;
    ownOwner.compare_exchange_strong(owner, 0);
}

void X11Clipboard::Offer(const std::wstring& text) {
    text_ = ToUtf8(text);
    XSetSelectionOwner(display_, selection_, window_, CurrentTime);
    ownOwner = window_;
}

std::optional<std::wstring> X11Clipboard::Fetch() {
    const Window owner = XGetSelectionOwner(display_, selection_);
    if (owner == 0) return L"";
    // The owner may be this very thread, which could not answer while it waits below.
    if (owner == ownOwner) return {};
    constexpr DWORD patience = 500;  // milliseconds
    const Deadline deadline(patience);
    XDeleteProperty(display_, window_, property_);
    XConvertSelection(display_, selection_, utf8_, property_, window_, CurrentTime);
    XEvent answer;
    // Takes only the answer out of Xlib's queue, so other events stay for ReadEvents. A check that
    // finds nothing also sends the buffered request, without which poll would wait in vain.
    while (!XCheckTypedWindowEvent(display_, window_, SelectionNotify, &answer)) {
        if (deadline.HasPassed()) return L"";
        pollfd connection{ConnectionNumber(display_), POLLIN, 0};
        if (poll(&connection, 1, static_cast<int>(deadline.Remaining())) < 0 || connection.revents & POLLHUP)
            return L"";
    }
    return answer.xselection.property == 0 ? std::wstring() : ReadAnswer();
}

// Texts that are too long for one piece are left out: no field of this system takes them.
std::wstring X11Clipboard::ReadAnswer() {
    // Xlib counts this length in units of four bytes, so it is 4 MiB; a longer text leaves a rest
    // in left and is dropped.
    constexpr long mostWords = 1 << 20;
    Atom type = 0;
    int bits = 0;
    unsigned long size = 0;
    unsigned long left = 0;
    unsigned char* data = nullptr;
    if (XGetWindowProperty(display_, window_, property_, 0, mostWords, True, AnyPropertyType, &type, &bits,
                           &size, &left, &data) != Success)
        return {};
    const std::unique_ptr<unsigned char, int (*)(void*)> held(data, &XFree);
    if (!data || type != utf8_ || bits != 8 || left != 0) return {};
    return FromUtf8({reinterpret_cast<const char*>(data), size});
}

bool X11Clipboard::Handle(const XEvent& event) {
    if (event.type == SelectionRequest) {
        Answer(event);
        return true;
    }
    if (event.type != SelectionClear) return event.type == SelectionNotify;  // an answer that came too late
    Window owner = window_;
    ownOwner.compare_exchange_strong(owner, 0);
    text_.clear();
    return true;
}

void X11Clipboard::Answer(const XEvent& event) {
    const XSelectionRequestEvent& request = event.xselectionrequest;
    const Atom targets = XInternAtom(display_, "TARGETS", False);
    // Old programs name no property; by convention the target's name then serves as one.
    Atom property = request.property != 0 ? request.property : request.target;
    if (request.target == targets) {
        const Atom known[] = {targets, utf8_};
        XChangeProperty(display_, request.requestor, property, XA_ATOM, 32, PropModeReplace,
                        reinterpret_cast<const unsigned char*>(known), 2);
    } else if (request.target == utf8_ &&
               static_cast<long>(text_.size()) / 4 < XMaxRequestSize(display_) - 100) {
        // The limit is in units of four bytes, with 100 kept back for the rest of the request: at
        // 65535, a text of 262,000 bytes counts as 65,500 and is refused.
        XChangeProperty(display_, request.requestor, property, utf8_, 8, PropModeReplace,
                        reinterpret_cast<const unsigned char*>(text_.data()), static_cast<int>(text_.size()));
    } else {
        // An answer without a property is a refusal; sending none would leave the asker waiting.
        property = 0;
    }
    XEvent answer{};
    answer.xselection.type = SelectionNotify;
    answer.xselection.requestor = request.requestor;
    answer.xselection.selection = request.selection;
    answer.xselection.target = request.target;
    answer.xselection.property = property;
    answer.xselection.time = request.time;
    XSendEvent(display_, request.requestor, False, NoEventMask, &answer);
    XFlush(display_);
}
