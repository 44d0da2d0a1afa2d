#pragma once

#include <string>
#include <vector>

#include "platform/window/HoverTip.h"
#include "platform/window/Image.h"

// The class "msctls_statusbar32": parts beside each other, each with an icon, a text and a tip. It places
// itself at the lower edge of its parent when it is made, and is then moved by its owner.
class StatusBar : public Control {
public:
    explicit StatusBar(HWND window) : Control(window, GetStockObject(DEFAULT_GUI_FONT)), tip_(window) {}

    LRESULT OnMessage(UINT message, WPARAM wParam, LPARAM lParam) override;

protected:
    void Paint(HDC dc) override;

private:
    struct Part {
        int right = -1;
        std::wstring text;
        HICON icon = nullptr;
        std::wstring tip;
    };

    void SetParts(int count, const int* edges);
    void TakePlace();
    RECT PlaceOf(std::size_t part) const;
    int PartAt(POINT point) const;

    std::vector<Part> parts_{1};
    HoverTip tip_;
};
