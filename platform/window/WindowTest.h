#pragma once

#include <gtest/gtest.h>

#include "platform/system/Number.h"
#include "platform/window/ExceptionSink.h"
#include "platform/window/Window.h"

// The base of tests with windows: an exception that leaves a window procedure fails the test.
class WindowTest : public testing::Test {
protected:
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
};
