#pragma once

#include <map>
#include <string>

#include "platform/window/Control.h"
#include "platform/window/Timer.h"

// The class "tooltips_class32": a small text that appears beside the mouse when it rests on a tool, which is
// a window. It sees the mouse only through the messages that are relayed to it.
class ToolTip : public Control {
public:
    explicit ToolTip(HWND window) : Control(window, GetStockObject(DEFAULT_GUI_FONT)) {}

    LRESULT OnMessage(UINT message, WPARAM wParam, LPARAM lParam) override;

protected:
    void Paint(HDC dc) override;

private:
    struct Tool {
        HWND owner = nullptr;
        bool asksForText = false;
        std::wstring text;
    };

    void Relay(const MSG& message);
    void RestOn(HWND tool);
    void Appear();
    void Watch();
    void Hide();
    std::wstring TextOf(HWND tool) const;
    SIZE SizeOfText(HDC dc) const;

    std::map<HWND, Tool> tools_;
    bool active_ = true;
    int widest_ = -1;
    HWND tool_ = nullptr;  // under the mouse
    std::wstring text_;    // that is shown
    DWORD shownSince_ = 0;
    LayerTimer timer_;  // until the tip appears, then until it goes
};
