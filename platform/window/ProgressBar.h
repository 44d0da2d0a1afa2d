#pragma once

#include "platform/window/Control.h"

// The class "msctls_progress32": how far something has come.
class ProgressBar : public Control {
public:
    using Control::Control;

    LRESULT OnMessage(UINT message, WPARAM wParam, LPARAM lParam) override;

protected:
    void Paint(HDC dc) override;

private:
    int SetPosition(int position);

    int minimum_ = 0;
    int maximum_ = 100;
    int position_ = 0;
};
