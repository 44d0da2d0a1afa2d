#pragma once

#include <string>

#include "platform/xml/Dom.h"

// One event for the frame's audit trail. Each Init begins a new document; without one GetXML throws 528.
class CAuditTrailEvent {
public:
    virtual ~CAuditTrailEvent() = default;

    void InitFunctionEvent(const std::wstring& display);
    void InitVariableEvent(const std::wstring& name, const std::wstring& oldDisplay,
                           const std::wstring& newDisplay);
    std::wstring GetXML();  // validated

private:
    IXMLDOMDocument2Ptr document_;
};
