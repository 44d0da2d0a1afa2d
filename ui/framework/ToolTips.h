#pragma once

#include <string>

#include "platform/window/Window.h"

// The tool tips of the windows in a view or an area.
class CToolTips {
public:
    CToolTips() = default;
    ~CToolTips() { Destroy(); }
    CToolTips(const CToolTips&) = delete;
    CToolTips& operator=(const CToolTips&) = delete;

    void Create(HWND owner);  // the view or area; once
    void Destroy();

    // Tips appear while they are shown. They keep their texts meanwhile.
    void Show();
    void Hide();

    void Add(HWND window, const std::wstring& text);  // in the place of the one it had
    void Remove(HWND window);

private:
    HWND owner_ = nullptr;
    HWND toolTip_ = nullptr;
};
