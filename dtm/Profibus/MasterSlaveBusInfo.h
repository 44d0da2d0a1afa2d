#pragma once

#include "dtm/communication/BusInformation.h"

// A device on PROFIBUS: its station address, and the busmaster configuration part as hexadecimal text.
class CMasterSlaveBusInfo : public CBusInformation {
public:
    std::wstring BuildXML() override;
    bool IsEqual(CBusInformation& other) override;  // the access rights do not count
    std::unique_ptr<CBusInformation> Clone() override;

    BYTE GetBusAddress();  // throws when there is none
    void SetBusAddress(BYTE address);
    std::wstring GetBusMasterConfigurationPart() { return busMasterConfigurationPart_; }
    void SetBusMasterConfigurationPart(const std::wstring& text);

protected:
    void Read(IXMLDOMDocument2* document, bool isStored) override;

private:
    std::wstring busAddress_;
    std::wstring busMasterConfigurationPart_;
    std::wstring readAccess_;
    std::wstring writeAccess_;
};
