#pragma once

#include <optional>

#include "platform/atl/WindowImpl.h"

inline constexpr int SPLIT_PANE_NONE = -1;
inline constexpr int SPLIT_PANE_LEFT = 0;
inline constexpr int SPLIT_PANE_RIGHT = 1;

// Two panes side by side with a bar between them that the user drags. The panes are the splitter's children;
// their notifications go on to the splitter's parent. Both keep their share when the splitter is resized.
class CSplitterWindow : public CWindowImpl<CSplitterWindow> {
public:
    BOOL ProcessWindowMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam, LRESULT& result,
                              DWORD map) override;

    void SetSplitterPane(int pane, HWND window);
    HWND GetSplitterPane(int pane) const { return panes_[pane]; }

    // The bar's distance from the left edge, as far as there is room; -1 is the middle.
    void SetSplitterPos(int position = -1);
    int GetSplitterPos() const { return position_; }

    // Shows one pane alone, or both again.
    void SetSinglePaneMode(int pane = SPLIT_PANE_NONE);
    int GetSinglePaneMode() const { return singlePane_; }

    // Whether the panes follow the mouse or only an outline does. The system's setting counts at first, and
    // again after it has changed.
    void SetFullDrag(bool fullDrag) { fullDrag_ = fullDrag; }

private:
    struct Drag {
        int grip = 0;  // where the mouse holds the bar
        int position = 0;
        HWND outline = nullptr;
    };

    LRESULT OnCreate(UINT message, WPARAM wParam, LPARAM lParam, BOOL& handled);
    LRESULT OnSettingChange(UINT message, WPARAM wParam, LPARAM lParam, BOOL& handled);
    LRESULT OnSize(UINT message, WPARAM wParam, LPARAM lParam, BOOL& handled);
    LRESULT OnEraseBackground(UINT message, WPARAM wParam, LPARAM lParam, BOOL& handled);
    LRESULT OnSetCursor(UINT message, WPARAM wParam, LPARAM lParam, BOOL& handled);
    LRESULT OnMouse(UINT message, WPARAM wParam, LPARAM lParam, BOOL& handled);
    LRESULT OnCaptureChanged(UINT message, WPARAM wParam, LPARAM lParam, BOOL& handled);
    LRESULT OnOutlineColor(UINT message, WPARAM wParam, LPARAM lParam, BOOL& handled);

    RECT ClientRect() const;
    bool IsOverBar(int x) const;
    void Arrange();
    void BeginDrag(int x);
    void DragTo(int x);
    void EndDrag();
    void DropOutline();

    HWND panes_[2] = {};
    int singlePane_ = SPLIT_PANE_NONE;
    bool fullDrag_ = true;

    int wanted_ = -1;              // until there is room to place the bar
    std::optional<double> share_;  // of the left pane in the whole width
    int position_ = 0;

    std::optional<Drag> drag_;
};
