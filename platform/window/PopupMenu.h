#pragma once

#include <string>
#include <vector>

#include "platform/window/Control.h"

struct MenuItem {
    UINT flags = 0;  // MF_...
    int id = 0;
    std::wstring text;
};

inline constexpr LPCWSTR popupMenuClass = L"#32768";

// The window of a menu that is shown. It has the mouse's capture and the keyboard, and closes itself when an
// item is chosen, with Escape, by a press elsewhere and when it loses the capture.
class PopupMenu : public Control {
public:
    using Control::Control;

    void Show(std::vector<MenuItem> items, POINT corner, bool rightButton);
    bool IsOpen() const { return open_; }
    int ChosenId() const { return chosenId_; }  // 0: none

    LRESULT OnMessage(UINT message, WPARAM wParam, LPARAM lParam) override;

protected:
    void Paint(HDC dc) override;

private:
    int HeightOf(const MenuItem& item) const;
    int IndexAt(POINT point) const;  // -1 where nothing can be chosen
    void Mark(int index);
    void MarkNext(int step);
    void Choose(int index);
    void Close();

    std::vector<MenuItem> items_;
    int lineHeight_ = 0;
    int marked_ = -1;
    int chosenId_ = 0;
    bool rightButton_ = false;
    bool open_ = false;
};
