#pragma once

#include "ui/framework/ICustomFdtControlFactory.h"

// Numbers, dates, lamps, bars and other controls that most user interfaces have. Their edit models hand it to
// the controller.
class CCustomControlFactory : public ICustomFdtControlFactory {
public:
    std::unique_ptr<IFdtControl> CreateCustomControl(IXMLDOMNode* element, IApplicationView* view,
                                                     IUIController* controller) override;
};
