#pragma once

#include <source_location>
#include <string>

#include "platform/system/Types.h"
#include "platform/xml/Dom.h"

// One event for the frame's audit trail. Without one, which is so after a failed Create, GetXML throws
// NotInitialized.
class CAuditTrailEvent {
public:
    enum Kind : LONG { FunctionEvent = 0, VariableEvent = 1, DeviceStatusEvent = 2 };

    virtual ~CAuditTrailEvent() = default;

    void Create(LONG kind);  // a new event with empty texts; a failure is logged
    void InitFunctionEvent(const std::wstring& display);
    void InitVariableEvent(const std::wstring& name, const std::wstring& oldDisplay,
                           const std::wstring& newDisplay);
    std::wstring GetXML();  // validated

private:
    IXMLDOMDocument2* GetDocument(const std::source_location& place = std::source_location::current());

    IXMLDOMDocument2Ptr document_;
};
