#pragma once

#include <optional>

#include "platform/window/Control.h"

// The class of dialogs, "#32770": it gives the focus on to its controls and knows its default button.
class Dialog : public Control {
public:
    using Control::Control;

    LRESULT OnMessage(UINT message, WPARAM wParam, LPARAM lParam) override;

    // For ModalDialog.h.
    void End(std::intptr_t result);
    std::optional<std::intptr_t> Result() const { return result_; }

private:
    LRESULT Erase(HDC dc);
    void GiveFocusOn();

    WORD defaultId_ = 0;  // 0: none
    std::optional<std::intptr_t> result_;
};
