#pragma once

#include <optional>
#include <string>

// One connection's part in the exchange of text with other programs: the selection CLIPBOARD, as UTF-8. For
// the files of this folder only.
class X11Clipboard {
public:
    explicit X11Clipboard(struct _XDisplay* display);
    ~X11Clipboard();
    X11Clipboard(const X11Clipboard&) = delete;
    X11Clipboard& operator=(const X11Clipboard&) = delete;

    void Offer(const std::wstring& text);
    // Nothing when this process owns the selection; empty when nobody does or the owner does not answer in
    // time.
    std::optional<std::wstring> Fetch();

    // False for an event that is about something else.
    bool Handle(const union _XEvent& event);

private:
    void Answer(const union _XEvent& request);
    std::wstring ReadAnswer();

    struct _XDisplay* const display_;
    const unsigned long window_;  // never shown
    const unsigned long selection_;
    const unsigned long utf8_;
    const unsigned long property_;
    std::string text_;
};
