#pragma once

#include "dtm/communication/BusInformation.h"

// A device on a HART bus: its slave address.
class CSlaveAddressInfo : public CBusInformation {
public:
    std::wstring BuildXML() override;
    bool IsEqual(CBusInformation& other) override;
    std::unique_ptr<CBusInformation> Clone() override;

protected:
    void Read(IXMLDOMDocument2* document, bool isStored) override;

private:
    struct Values {
        std::wstring slaveAddress;
        std::wstring readAccess;
        std::wstring writeAccess;
    };

    Values GetValues();

    Values values_;
};
