#pragma once

#include "platform/window/Control.h"
#include "platform/window/ControlImage.h"

// The class "STATIC": a text, an icon or a bitmap.
class StaticControl : public Control {
public:
    using Control::Control;

    LRESULT OnMessage(UINT message, WPARAM wParam, LPARAM lParam) override;

protected:
    void Paint(HDC dc) override;

private:
    HANDLE SetImage(UINT type, HANDLE image);
    void TakeSizeOfImage();

    ControlImage image_;
};
