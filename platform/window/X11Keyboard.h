#pragma once

#include <memory>
#include <vector>

#include "platform/window/Input.h"

union _XEvent;

// What keys mean under the user's keyboard layout. For the files of this folder only.
class X11Keyboard {
public:
    explicit X11Keyboard(struct _XDisplay* display);
    ~X11Keyboard();
    X11Keyboard(const X11Keyboard&) = delete;
    X11Keyboard& operator=(const X11Keyboard&) = delete;

    void FocusOn(unsigned long window);
    // A key that is pressed or released. One press may type several characters, or none yet.
    std::vector<KeyInput> Translate(_XEvent& event);
    // Releases what is held: the releases themselves go to another program.
    std::vector<KeyInput> ReleaseAll();

private:
    struct _XDisplay* const display_;
    struct _XIM* method_ = nullptr;  // knows dead keys and every script; null when there is none
    struct _XIC* context_ = nullptr;
    std::vector<UINT> held_;
};
