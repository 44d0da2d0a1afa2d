#pragma once

// Whether the frame leaves room for an area. The area's window is shown and hidden by the controller.
class IWindowVisibility {
public:
    void SetVisible(bool visible) { visible_ = visible; }
    bool IsVisible() const { return visible_; }

protected:
    ~IWindowVisibility() = default;

private:
    bool visible_ = true;
};
