#pragma once

#include <span>

#include "platform/window/Dialog.h"
#include "platform/window/MessageBox.h"

inline constexpr LPCWSTR messageBoxClass = L"#MessageBox";

// The dialog of a message box: icon, text and buttons, which end it.
class MessageBoxDialog : public Dialog {
public:
    using Dialog::Dialog;

    // The button that was pressed; 0 when the box went without an answer.
    static int Ask(const MessageBoxQuestion& question);

    LRESULT OnMessage(UINT message, WPARAM wParam, LPARAM lParam) override;

private:
    void Answer(int button);

    HWND firstFocus_ = nullptr;  // the default button, until the box is shown
};

// The buttons of a box, from left to right; empty for an unknown type.
std::span<const int> ButtonsOf(UINT type);
