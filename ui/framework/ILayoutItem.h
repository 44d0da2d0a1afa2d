#pragma once

#include "platform/window/Rect.h"

// What a layout manager places: all windows of a control together. Points are in client coordinates of the
// view's window, sizes in pixels; without a window all are 0.
class ILayoutItem {
public:
    virtual ~ILayoutItem() = default;

    virtual SIZE GetSize() = 0;
    virtual POINT GetPosition() = 0;
    virtual void MoveTo(int x, int y) = 0;
    // After each MoveTo of a layout manager that arranges.
    virtual void OnMoved() {}
    // When all items are placed.
    virtual void SetColumnWidth(int width) = 0;

    // Neighbours of the same group share a row; 0 is none.
    int GetGroupType() const { return groupType_; }
    void SetGroupType(int type) { groupType_ = type; }

private:
    int groupType_ = 0;
};
