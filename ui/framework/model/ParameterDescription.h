#pragma once

#include <string>

#include "platform/system/Types.h"

// What a user interface knows of one parameter: texts as the DTM shows them, and the kind of its value.
class IParameterDescription {
public:
    virtual ~IParameterDescription() = default;

    virtual const std::wstring& GetLabel() const = 0;
    virtual const std::wstring& GetTooltip() const = 0;
    virtual const std::wstring& GetValue() const = 0;
    virtual bool IsValuePresent() const = 0;  // the device has told it lately
    virtual const std::wstring& GetUnit() const = 0;
    virtual const std::wstring& GetName() const = 0;
    virtual LONG GetValueType() const = 0;  // a ValueType; 0 for those that user interfaces do not know

    // Asks the DTM again. Throws when that fails.
    virtual void Refresh(LONG dataSet) = 0;
};

class IDirectParameterAccess {
public:
    virtual ~IDirectParameterAccess() = default;

    // The same object for the same parameter, refreshed; null when the DTM has no description of it.
    virtual IParameterDescription* GetDescription(LONG dataSet, LONG parameterId) = 0;
};
