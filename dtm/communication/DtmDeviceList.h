#pragma once

#include <string>
#include <vector>

#include "platform/xml/Dom.h"

// The addresses of the devices below a channel, in the frame's document. Its elements are changed in place.
class CDtmDeviceList {
public:
    void SetXML(const std::wstring& text);  // validated; after a failure the list is empty
    std::wstring GetXML();                  // throws 528 before SetXML

    const std::vector<IXMLDOMElementPtr>& GetDevices() const { return devices_; }

private:
    IXMLDOMDocument2Ptr document_;
    std::vector<IXMLDOMElementPtr> devices_;
};
