#pragma once

#include <string>

#include "dtm/object/IPersistence.h"
#include "platform/xml/Dom.h"

class IDTMStatus;

// One fdt:DtmDeviceType element with the document that holds it. Copies share both.
class CDeviceType : public IPersistence {
public:
    CDeviceType() = default;
    // Takes the first device type of any FDT document; throws 526 when there is none.
    CDeviceType(const std::wstring& xml, IDTMStatus* status);

    void LoadFromXML(const std::wstring& text) override;
    std::wstring WriteToXML() override;  // the element alone
    bool IsModified() override { return modified_; }
    void ClearModified() override { modified_ = false; }

    void CopyTo(CDeviceType& target) const;
    IXMLDOMDocument2Ptr GetDocument() const { return document_; }  // empty while there is no device type

    // These throw 528 while there is no device type.
    bool HasProtocol(const std::wstring& protocolId);
    std::wstring GetVerInfo_Name();
    // A document of the bus categories that the device type needs.
    std::wstring ExtractRequiredProtocols();

private:
    IDTMStatus* status_ = nullptr;
    IXMLDOMDocument2Ptr document_;
    IXMLDOMElementPtr element_;
    bool modified_ = true;
};
