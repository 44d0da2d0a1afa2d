#pragma once

#include "platform/window/ListBox.h"

inline constexpr LPCWSTR dropDownListClass = L"COMBOLBOX";

// The opened list of a combo box, which is its creation parameter. It never has the focus: the combo box
// gives it the mouse's capture. The line under the mouse is the chosen one.
class DropDownList : public ListBox {
public:
    using ListBox::ListBox;

    // What it tells its combo box with WM_COMMAND.
    static constexpr WORD clicked = 2;    // on the chosen line
    static constexpr WORD abandoned = 3;  // by a click elsewhere, or the capture is lost

    LRESULT OnMessage(UINT message, WPARAM wParam, LPARAM lParam) override;

protected:
    HWND Listener() const override { return comboBox_; }

private:
    void Press(POINT point);

    HWND comboBox_ = nullptr;
};
