#pragma once

#include <string>

#include "platform/com/Variant.h"

// Checks what the user has entered into a control.
class IValidator {
public:
    virtual ~IValidator() = default;

    // Never throws: what cannot be read is not valid.
    virtual bool Validate(const _variant_t& value) = 0;
    // Why the last value was refused; empty after a valid one, and where there is no text resource.
    virtual std::wstring GetMessage() = 0;
};
