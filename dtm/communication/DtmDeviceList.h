#pragma once

#include <string>
#include <vector>

#include "platform/xml/Dom.h"

using CDtmDevice = IXMLDOMElementPtr;  // a Device element, changed in place

// The addresses of the devices below a channel, in the frame's document.
class CDtmDeviceList {
public:
    void SetXML(const std::wstring& text);  // validated; after a failure the list is empty
    std::wstring GetXML();                  // throws NotInitialized before SetXML

    void AddDtmDevice(CDtmDevice device);  // throws InvalidArgument without one
    const std::vector<CDtmDevice>& GetDevices() const { return devices_; }

private:
    IXMLDOMDocument2Ptr document_;
    std::vector<CDtmDevice> devices_;
};
