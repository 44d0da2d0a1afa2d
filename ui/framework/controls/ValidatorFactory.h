#pragma once

#include "ui/framework/ICustomValidatorFactory.h"

// Makes the validator that the DTM describes in an element of the layout or a ControlData:
//
//     <Validator type="numericRange" min="0" max="100" step="5"/>
class CValidatorFactory {
public:
    // Null without such a child, or when it cannot be read. The custom factory is asked for unknown types; it
    // and `texts` may be null.
    static std::unique_ptr<IValidator> CreateValidator(IXMLDOMNode* control, ITextResource* texts,
                                                       ICustomValidatorFactory* customFactory) noexcept;
};
