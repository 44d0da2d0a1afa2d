#pragma once

#include "ui/framework/ILayoutItem.h"

class IApplicationViewLayout;

// Places the controls of a view in the order in which they were added. It owns neither them nor the view.
class ILayoutManager {
public:
    virtual ~ILayoutManager() = default;

    virtual void AddItem(ILayoutItem* item) = 0;  // null is ignored
    // Also tells the view how large its content is.
    virtual void Arrange() = 0;
    virtual void SetViewLayout(IApplicationViewLayout* view) = 0;
};
