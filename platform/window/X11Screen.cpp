/*
 * Plugs the X display into the layer as its screen and as its clipboard exchange. ConnectToDisplay
 * installs one X11Screen for the whole process, which keeps no state: each call looks up the
 * connection of its own thread, opened on first use. DisconnectFromDisplay only takes the screen
 * out again; the connections end with their threads.
 */
#include "platform/window/X11Screen.h"

#include "platform/window/Clipboard.h"
#include "platform/window/Screen.h"
#include "platform/window/SystemValues.h"
#include "platform/window/X11Connection.h"

namespace {

// Passes everything on to the connection of the thread that calls.
class X11Screen final : public Screen, public ClipboardExchange {
    void WindowChanged(HWND topLevel) override {
        With([&](X11Connection& display) { display.WindowChanged(topLevel); });
    }
    void WindowDestroyed(HWND topLevel) override {
        With([&](X11Connection& display) { display.WindowDestroyed(topLevel); });
    }
    void FocusChanged(HWND topLevel) override {
        With([&](X11Connection& display) { display.FocusChanged(topLevel); });
    }
    void CursorChanged(HCURSOR cursor) override {
        With([&](X11Connection& display) { display.ShowCursor(cursor); });
    }
    void PictureChanged(HWND topLevel, const RECT& area) override {
        With([&](X11Connection& display) { display.PictureChanged(topLevel, area); });
    }
    void ShowPictures() override {
        With([](X11Connection& display) { display.ShowPictures(); });
    }
    bool IsSeen() override { return X11Connection::Current() != nullptr; }

    void Offer(const std::wstring& text) override {
        With([&](X11Connection& display) { display.Clipboard().Offer(text); });
    }
    std::optional<std::wstring> Fetch() override {
        // Stays without a value when the thread has no display, which looks to the caller as if
        // this process owned the selection.
        std::optional<std::wstring> text;
        With([&](X11Connection& display) { text = display.Clipboard().Fetch(); });
        return text;
    }

    template <class Work>
    static void With(Work work) {
        // Without a display the work is dropped silently, so windows go on in memory and callers
        // need no check.
        if (X11Connection* display = X11Connection::Current()) work(*display);
    }
};

}  // namespace

bool ConnectToDisplay() {
    const X11Connection* display = X11Connection::Current();
    if (!display) return false;
    // Static, because the layer keeps using the pointer after this function returns.
    static X11Screen screen;
    // The size is set before the screen is installed, and only after the display is known to work.
    SetScreenSize(display->ScreenSize());
    SetScreen(&screen);
    SetClipboardExchange(&screen);
    return true;
}

void DisconnectFromDisplay() {
    SetScreen(nullptr);
    SetClipboardExchange(nullptr);
    SetScreenSize(memoryScreenSize);
}
