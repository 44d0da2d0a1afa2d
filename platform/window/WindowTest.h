#pragma once

#include <cwctype>
#include <functional>
#include <gtest/gtest.h>
#include <optional>
#include <string>
#include <vector>

#include "platform/window/ExceptionSink.h"
#include "platform/window/Input.h"
#include "platform/window/Subclass.h"
#include "platform/window/Timer.h"
#include "platform/window/Window.h"

// The base of tests with windows. Time stands still until Advance; an exception that leaves a window
// procedure fails the test. Keys and clicks take the same way as those of a person.
class WindowTest : public testing::Test {
protected:
    TestClock clock;

    WindowTest() {
        SetExceptionSink([](HWND, UINT message, const std::string& text) {
            ADD_FAILURE() << "exception in window message " << message << ": " << text;
        });
    }
    ~WindowTest() override { SetExceptionSink(nullptr); }

    // Takes and dispatches messages until there are none.
    static void PumpMessages() {
        MSG message;
        while (PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE)) {
            TranslateMessage(&message);
            DispatchMessageW(&message);
        }
    }

    // Moves the time on, with the messages that are due meanwhile.
    void Advance(DWORD milliseconds) {
        constexpr DWORD step = 10;
        for (DWORD passed = 0; passed < milliseconds; passed += step) {
            clock.Advance(std::min(step, milliseconds - passed));
            PumpMessages();
        }
    }

    static void KeyDown(UINT key, wchar_t character = 0) { InjectKey({key, true, character}); }
    static void KeyUp(UINT key) { InjectKey({key, false, 0}); }
    // Presses and releases a key, with a modifier if one is given, and pumps.
    static void Press(UINT key, UINT modifier = 0) {
        if (modifier != 0) KeyDown(modifier);
        KeyDown(key, CharacterOf(key, modifier));
        KeyUp(key);
        if (modifier != 0) KeyUp(modifier);
        PumpMessages();
    }
    static void Type(std::wstring_view text) {
        for (const wchar_t character : text) {
            const UINT key = std::iswalnum(static_cast<wint_t>(character)) && character < 128
                                 ? static_cast<UINT>(std::towupper(static_cast<wint_t>(character)))
                                 : VK_PACKET;
            KeyDown(key, character);
            KeyUp(key);
        }
        PumpMessages();
    }

    // At a point of the window's client area.
    static void Mouse(HWND window, int x, int y, UINT message) {
        POINT point{x, y};
        ClientToScreen(window, &point);
        InjectMouse(
            {.message = message, .point = point, .wheel = 0, .topLevel = GetAncestor(window, GA_ROOT)});
    }
    static void Click(HWND window, int x, int y) {
        Mouse(window, x, y, WM_MOUSEMOVE);
        Mouse(window, x, y, WM_LBUTTONDOWN);
        Mouse(window, x, y, WM_LBUTTONUP);
        PumpMessages();
    }
    // Turns the wheel by notches over a point of the window's client area; down is towards the user.
    static void TurnWheel(HWND window, int x, int y, int notchesDown) {
        POINT point{x, y};
        ClientToScreen(window, &point);
        InjectMouse({.message = WM_MOUSEWHEEL,
                     .point = point,
                     .wheel = -WHEEL_DELTA * notchesDown,
                     .topLevel = GetAncestor(window, GA_ROOT)});
        PumpMessages();
    }

private:
    // What the keys without a letter on them type.
    static wchar_t CharacterOf(UINT key, UINT modifier) {
        const bool types =
            key == VK_BACK || key == VK_TAB || key == VK_RETURN || key == VK_ESCAPE || key == VK_SPACE;
        if (types) return static_cast<wchar_t>(key);
        return modifier == VK_CONTROL && key >= 'A' && key <= 'Z' ? static_cast<wchar_t>(key - 'A' + 1) : 0;
    }
};

// A window whose messages a test sees first. What the test leaves goes to the class.
class TestWindow {
public:
    using Handler = std::function<std::optional<LRESULT>(UINT message, WPARAM wParam, LPARAM lParam)>;
    struct Place {
        HWND parent = nullptr;
        DWORD style = WS_VISIBLE;  // WS_CHILD is added where there is a parent
        DWORD exStyle = 0;
        RECT rect = {0, 0, 100, 100};
        LPCWSTR className = L"#32770";
        int id = 0;
    };

    explicit TestWindow(const Place& place, Handler handler = nullptr) : handler_(std::move(handler)) {
        const SubclassNextWindow next(&Procedure, 0, reinterpret_cast<std::uintptr_t>(this));
        const RECT& rect = place.rect;
        window_ = CreateWindowExW(
            place.exStyle, place.className, nullptr, place.style | (place.parent ? WS_CHILD : 0), rect.left,
            rect.top, rect.right - rect.left, rect.bottom - rect.top, place.parent,
            reinterpret_cast<HMENU>(static_cast<std::uintptr_t>(place.id)), nullptr, nullptr);
    }
    ~TestWindow() {
        DestroyWindow(window_);
        RemoveWindowSubclass(window_, &Procedure, 0);
    }
    TestWindow(const TestWindow&) = delete;
    TestWindow& operator=(const TestWindow&) = delete;

    operator HWND() const { return window_; }

private:
    static LRESULT Procedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam, std::uintptr_t,
                             std::uintptr_t reference) {
        const auto handler = reinterpret_cast<TestWindow*>(reference)->handler_;
        const auto result = handler ? handler(message, wParam, lParam) : std::nullopt;
        return result ? *result : DefSubclassProc(window, message, wParam, lParam);
    }

    Handler handler_;
    HWND window_ = nullptr;
};
