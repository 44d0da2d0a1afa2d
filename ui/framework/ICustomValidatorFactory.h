#pragma once

#include <memory>

#include "platform/xml/Dom.h"
#include "ui/framework/ITextResource.h"
#include "ui/framework/IValidator.h"

// A user interface's own validators, for the types that the framework does not know.
class ICustomValidatorFactory {
public:
    virtual ~ICustomValidatorFactory() = default;

    // For the "Validator" in an element of the layout or a ControlData; null for an unknown type. `texts` may
    // be null.
    virtual std::unique_ptr<IValidator> CreateValidator(IXMLDOMNode* control, ITextResource* texts) = 0;
};
