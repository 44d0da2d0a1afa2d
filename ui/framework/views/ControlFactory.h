#pragma once

#include <memory>

#include "platform/xml/Dom.h"
#include "ui/framework/IFdtControl.h"

class IUIController;

// Makes the controls of a GenericView. Element names that it does not know go to the controller's custom
// factory.
class CFdtControlFactory {
public:
    // With its windows; null for what is no element of a control. Throws for an attribute that cannot be
    // read, and leaves no window behind.
    static std::unique_ptr<IFdtControl> CreateControl(IXMLDOMNode* element, IApplicationView* view,
                                                      IUIController* controller);
};
