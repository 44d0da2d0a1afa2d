/*
 * Holds the state of one toolbar: its buttons and texts, the image list, and the press in
 * progress. The index in buttons_ ties the methods together, so deleting a button during a press
 * must end the press first.
 */
#pragma once

#include <string>
#include <vector>

#include "platform/window/HoverTip.h"
#include "platform/window/ImageList.h"
#include "platform/window/ToolbarMessages.h"

// The class "ToolbarWindow32": a row of small buttons with images. It never has the focus.
class Toolbar : public Control {
public:
    explicit Toolbar(HWND window) : Control(window, GetStockObject(DEFAULT_GUI_FONT)), tip_(window) {}

    LRESULT OnMessage(UINT message, WPARAM wParam, LPARAM lParam) override;

protected:
    void Paint(HDC dc) override;

private:
    int IndexOf(WPARAM command) const;
    // Null if no button has the command.
    TBBUTTON* ButtonOf(WPARAM command);
    LRESULT AddStrings(LPCWSTR texts);
    LRESULT GetString(std::size_t index, std::size_t room, LPWSTR text) const;
    LRESULT AskForTip(LPARAM request);

    RECT PlaceOf(std::size_t index) const;
    int IndexAt(POINT point) const;
    bool CanBePressed(int index) const;
    void OnMouse(UINT message, WPARAM buttons, POINT point);
    void Click(std::size_t index);

    // Separators are entries too and count in the indexes.
    std::vector<TBBUTTON> buttons_;
    std::vector<std::wstring> strings_;
    HIMAGELIST images_ = nullptr;
    int pressed_ = -1;  // the button that the mouse holds
    // Has a meaning only while pressed_ is not -1.
    bool isOverPressed_ = false;
    HoverTip tip_;
};
