#pragma once

#include "dtm/communication/BusInformation.h"

// A device on a HART bus: its slave address.
class CSlaveAddressInfo : public CBusInformation {
public:
    void Parse(const std::wstring& text) override;
    std::wstring BuildXML() override;
    bool IsEqual(CBusInformation& other) override;
    std::unique_ptr<CBusInformation> Clone() override;

private:
    std::wstring slaveAddress_;
    std::wstring readAccess_;
    std::wstring writeAccess_;
};
