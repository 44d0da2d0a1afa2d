#pragma once

#include <string>
#include <vector>

#include "platform/xml/Dom.h"

// Builds the event in which a user interface tells the audit trail what its user has done. What does not
// belong to the kind of event changes nothing.
class CAuditTrailEventBuilder {
public:
    enum class Side { Before, After };  // of a change

    // Each begins a new event.
    void MakeFunctionEvent(const std::wstring& display);
    void MakeVariableEvent(const std::wstring& name, const std::wstring& before, const std::wstring& after);
    void MakeDeviceStatusEvent(LONG status);  // 0 ok, 1 warning, 2 error, 3 invalid

    void Load(const std::wstring& document);
    std::wstring GetXml() const;  // empty without an event

    void SetDescriptor(const std::wstring& text);

    // Of a variable.
    void SetVariableDescriptor(const std::wstring& text);
    void SetEnumeratorValue(Side side, const std::wstring& name);
    void AddRange(Side side, const std::wstring& lower, const std::wstring& upper);
    void SetVariableStatusFlags(Side side, LONG status);
    void AddVariableStatusInformation(Side side, const std::wstring& name);

    // Of the device.
    void AddDeviceStatusInformation(const std::wstring& name);

private:
    void Create(const std::wstring& event);
    void SetAttribute(const std::wstring& query, const wchar_t* name, const std::wstring& value);
    // A child of the element that the query selects, behind those that may stand before it; null without such
    // an element.
    IXMLDOMNodePtr FindOrAdd(const std::wstring& parent, const wchar_t* name,
                             const std::vector<std::wstring>& before);
    void AddStatusInformation(const std::wstring& parent, const std::wstring& name);

    IXMLDOMDocument2Ptr document_;
};
