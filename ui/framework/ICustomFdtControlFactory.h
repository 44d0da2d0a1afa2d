#pragma once

#include <memory>

#include "ui/framework/IFdtControl.h"

class IUIController;

// Makes the controls that the framework's own factory does not know.
class ICustomFdtControlFactory {
public:
    virtual ~ICustomFdtControlFactory() = default;

    // With its windows; null for an element that it does not know. Throws for an attribute that cannot be
    // read, and leaves no window behind.
    virtual std::unique_ptr<IFdtControl> CreateCustomControl(IXMLDOMNode* element, IApplicationView* view,
                                                             IUIController* controller) = 0;
};
