/*
 * Keeps the current screen in an atomic pointer and answers with an object that does nothing while
 * none is set.
 */
#include "platform/window/Screen.h"

#include <atomic>

namespace {

class NoScreen final : public Screen {
    void WindowChanged(HWND) override {}
    void WindowDestroyed(HWND) override {}
    void FocusChanged(HWND) override {}
    void CursorChanged(HCURSOR) override {}
    void PictureChanged(HWND, const RECT&) override {}
    void ShowPictures() override {}
    bool IsSeen() override { return false; }
};

std::atomic<Screen*> current{nullptr};

}  // namespace

void SetScreen(Screen* screen) {
    current = screen;
}

Screen& TheScreen() {
    static NoScreen none;
    // Read once, so the test and the result use the same pointer even if SetScreen runs in
    // between.
    Screen* screen = current;
    return screen ? *screen : none;
}
