#pragma once

#include <string>

#include "DeviceModel/IVirtualMemory.h"
#include "platform/xml/Dom.h"

// Describes the parameters of one data set to the user interfaces, each in a ControlData element with its
// texts, its value, how the control looks, and what is needed to edit the value. An unknown parameter has an
// empty one, and so has one that cannot be described, which is logged. Made for one request.
class CParameterDescriptionBuilder {
public:
    // What the user interfaces choose their editor by.
    enum ParameterType : LONG {
        Numeric = 0,
        Text = 1,
        Enumerated = 2,
        BitEnumerated = 3,
        Unknown = 4,
        NotPrimitive = 5,
        DateAndTime = 6,
    };

    // A value from the device that is older counts as unavailable.
    CParameterDescriptionBuilder(IVirtualMemory& memory, LONG maxValueAge)
        : memory_(memory), maxValueAge_(maxValueAge) {}

    std::wstring GetParameterDescription(LONG id, bool enabled);
    // The element stands nowhere yet.
    IXMLDOMElementPtr CreateDescription(IXMLDOMDocument2* document, LONG id, bool enabled);
    LONG GetParameterType(LONG id);

private:
    IXMLDOMElementPtr Describe(IXMLDOMDocument2* document, CParameterBase& parameter);
    void DescribePrimitive(IXMLDOMElement* control, CPrimitiveParameter& parameter);
    void DescribeValue(IXMLDOMElement* control, CPrimitiveParameter& parameter);

    IVirtualMemory& memory_;
    const LONG maxValueAge_;  // in seconds
};
