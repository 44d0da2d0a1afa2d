#pragma once

#include <string>
#include <vector>

#include "platform/window/Control.h"
#include "platform/window/TabControlMessages.h"

// The class "SysTabControl32": a strip of tabs along one side. The pages are its owner's.
class TabControl : public Control {
public:
    explicit TabControl(HWND window) : Control(window, GetStockObject(DEFAULT_GUI_FONT)) {}

    LRESULT OnMessage(UINT message, WPARAM wParam, LPARAM lParam) override;

protected:
    void Paint(HDC dc) override;

private:
    int Insert(int index, const TCITEMW& item);
    int Choose(int index);
    void ChooseAsUser(int index);
    bool OnKey(WPARAM key);

    bool IsVertical() const { return Style() & TCS_VERTICAL; }
    std::vector<RECT> Places() const;

    std::vector<std::wstring> tabs_;
    int chosen_ = -1;
};
