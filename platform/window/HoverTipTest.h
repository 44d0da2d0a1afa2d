#pragma once

#include "platform/window/ToolTipMessages.h"
#include "platform/window/WindowTest.h"

// The base of tests of tips and of the controls that have them for their parts. The parent answers who asks
// for a text.
class HoverTipTest : public WindowTest {
protected:
    std::vector<int> commands;
    std::uintptr_t asked = 0;  // the command whose tip was asked for
    TestWindow parent{{.rect = {100, 100, 500, 300}}, [this](UINT message, WPARAM wParam, LPARAM lParam) {
                          if (message == WM_COMMAND) commands.push_back(static_cast<int>(wParam));
                          if (message == WM_NOTIFY) {
                              auto& request = *reinterpret_cast<NMTTDISPINFOW*>(lParam);
                              if (request.hdr.code == TTN_GETDISPINFOW) {
                                  asked = wParam;
                                  request.lpszText = L"Button";
                              }
                          }
                          return std::optional<LRESULT>();
                      }};

    // Whether a tip is seen.
    bool HasTip() {
        HWND window = GetWindow(parent, GW_HWNDFIRST);
        while (window && !(GetWindow(window, GW_OWNER) == parent && IsWindowVisible(window))) {
            window = GetWindow(window, GW_HWNDNEXT);
        }
        return window != nullptr;
    }
    void MoveMouse(HWND window, int x, int y) {
        Mouse(window, x, y, WM_MOUSEMOVE);
        PumpMessages();
    }
};
