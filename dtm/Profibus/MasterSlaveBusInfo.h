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
    std::wstring GetBusMasterConfigurationPart() { return GetValues().busMasterConfigurationPart; }
    void SetBusMasterConfigurationPart(const std::wstring& text);

protected:
    void Read(IXMLDOMDocument2* document, bool isStored) override;

private:
    struct Values {
        std::wstring busAddress;
        std::wstring busMasterConfigurationPart;
        std::wstring readAccess;
        std::wstring writeAccess;
    };

    Values GetValues();
    void Change(std::wstring Values::*value, const std::wstring& text);

    Values values_;
};
