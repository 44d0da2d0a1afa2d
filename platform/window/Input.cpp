#include "platform/window/Input.h"

#include <atomic>

#include "platform/system/Thread.h"
#include "platform/window/HitTest.h"
#include "platform/window/Screen.h"
#include "platform/window/WindowCall.h"
#include "platform/window/WindowThread.h"

namespace {

std::atomic<POINT> cursorPosition{POINT{}};

void GiveCaptureTo(HWND window) {
    const HWND before = std::exchange(WindowThread::Current().input.capture, window);
    if (before && before != window)
        CallWindow(before, WM_CAPTURECHANGED, 0, reinterpret_cast<LPARAM>(window));
}

}  // namespace

SHORT GetKeyState(int key) {
    return WindowThread::Current().input.IsHeld(static_cast<UINT>(key)) ? static_cast<SHORT>(0x8000)
                                                                        : SHORT{0};
}

HWND SetCapture(HWND window) {
    const HWND before = GetCapture();
    if (GetWindowThreadProcessId(window, nullptr) == GetCurrentThreadId()) GiveCaptureTo(window);
    return before;
}

BOOL ReleaseCapture() {
    GiveCaptureTo(nullptr);
    return TRUE;
}

HWND GetCapture() {
    return WindowThread::Current().input.capture;
}

HWND WindowFromPoint(POINT screen) {
    return HitTest(nullptr, screen).window;
}

POINT CursorPosition() {
    return cursorPosition;
}

BOOL GetCursorPos(POINT* screen) {
    *screen = CursorPosition();
    return TRUE;
}

HCURSOR LoadCursorW(HINSTANCE instance, LPCWSTR name) {
    return instance ? nullptr : reinterpret_cast<HCURSOR>(reinterpret_cast<std::uintptr_t>(name));
}

HCURSOR SetCursor(HCURSOR cursor) {
    const HCURSOR before = std::exchange(WindowThread::Current().cursor, cursor);
    if (before != cursor) TheScreen().CursorChanged(cursor);
    return before;
}

void InjectKey(const KeyInput& input) {
    WindowThread::Current().input.Add(input);
    ThreadQueue::Current().Wake();
}

void InjectMouse(const MouseInput& input) {
    cursorPosition = input.point;
    WindowThread::Current().input.Add(input);
    ThreadQueue::Current().Wake();
}

KeyboardCapture::KeyboardCapture(HWND window)
    : before_(std::exchange(WindowThread::Current().input.keyboardCapture, window)) {}

KeyboardCapture::~KeyboardCapture() {
    WindowThread::Current().input.keyboardCapture = before_;
}
