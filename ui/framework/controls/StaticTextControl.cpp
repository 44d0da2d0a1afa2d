#include "ui/framework/controls/StaticTextControl.h"

#include <algorithm>

#include "platform/atl/Window.h"

void CFdtStaticTextControl::Create() {
    control_ = AddText({0, 0, kind_.controlWidth, kind_.controlHeight}, {});
}

// Measured in the wider system font, so that there is room for the ends of the lines.
void CFdtStaticTextControl::SetLabel(const std::wstring& text) {
    CWindow window(control_);
    RECT place;
    window.GetWindowRect(&place);
    const int width = place.right - place.left;
    const SIZE line = MeasureText(text);
    const int lines = width > 0 ? line.cx / width + 1 : 1;
    window.SetWindowText(text.c_str());
    window.SetWindowPos(nullptr, 0, 0, width,
                        std::max(lines * static_cast<int>(line.cy), kind_.controlHeight),
                        SWP_NOMOVE | SWP_NOZORDER | SWP_NOACTIVATE);
}
