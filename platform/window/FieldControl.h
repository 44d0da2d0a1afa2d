#pragma once

#include "platform/window/Control.h"

// A control in a frame that shows whether it is enabled and has the focus.
class FieldControl : public Control {
public:
    using Control::Control;

    LRESULT OnMessage(UINT message, WPARAM wParam, LPARAM lParam) override;
};
