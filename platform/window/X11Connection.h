#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "platform/system/ThreadQueue.h"
#include "platform/window/X11Clipboard.h"
#include "platform/window/X11Keyboard.h"
#include "platform/window/X11Window.h"

// One thread's connection to the display: its windows there, and what people do with them. When the display
// goes away, the thread's windows go on in memory. For the files of this folder only.
class X11Connection {
public:
    // The calling thread's, opened on first use. Null when there is no display or it has gone.
    static X11Connection* Current();

    explicit X11Connection(struct _XDisplay* display);  // closes it in the end
    ~X11Connection();
    X11Connection(const X11Connection&) = delete;
    X11Connection& operator=(const X11Connection&) = delete;

    SIZE ScreenSize() const;
    X11Clipboard& Clipboard() { return clipboard_; }

    void WindowChanged(HWND topLevel);
    void WindowDestroyed(HWND topLevel);
    void FocusChanged(HWND topLevel);
    void ShowCursor(HCURSOR cursor);
    void PictureChanged(HWND topLevel, const RECT& area);
    void ShowPictures();

private:
    // Asked for messages before the input, which it feeds.
    struct Events final : MessageSource {
        explicit Events(X11Connection& connection) : connection(connection) {}
        bool Next(MSG&, const MessageFilter&, bool) override;
        bool HasAny() override;
        X11Connection& connection;
    };
    // Asked last: then everything is painted.
    struct Pictures final : MessageSource {
        explicit Pictures(X11Connection& connection) : connection(connection) {}
        bool Next(MSG&, const MessageFilter&, bool) override;
        bool HasAny() override;
        X11Connection& connection;
    };

    X11Window* Find(HWND window) const;
    X11Window* Find(unsigned long id) const;
    void ReadEvents();
    void Handle(union _XEvent& event);
    void HandleButton(const union _XEvent& event, const X11Window& window);
    void HandleFocus(const union _XEvent& event, const X11Window& window);
    void TakeFocus(const X11Window& window);
    bool HasWindowManager() const;
    void SetCursorOf(const X11Window& window) const;

    struct Closer {
        void operator()(struct _XDisplay* display) const;
    };
    const std::unique_ptr<struct _XDisplay, Closer> display_;
    X11Keyboard keyboard_;
    X11Clipboard clipboard_;
    std::vector<std::unique_ptr<X11Window>> windows_;
    std::deque<std::unique_ptr<union _XEvent>> events_;  // read, but not handled
    HCURSOR cursor_ = nullptr;
    unsigned long focus_ = 0;       // the window of ours that has the keyboard
    unsigned long wantsFocus_ = 0;  // as soon as it is shown
    Events eventSource_{*this};
    Pictures pictureSource_{*this};
};
