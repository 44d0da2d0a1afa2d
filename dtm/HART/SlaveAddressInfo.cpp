#include "dtm/HART/SlaveAddressInfo.h"

#include "dtm/runtime/CatchLadder.h"
#include "dtm/runtime/Conversions.h"
#include "dtm/runtime/XMLUtilities.h"

void CSlaveAddressInfo::Read(IXMLDOMDocument2* document, bool isStored) {
    Values read;
    if (const IXMLDOMNodePtr element = document->selectSingleNode(L"//BusInformation/SlaveAddress")) {
        read.slaveAddress = CXMLUtilities::GetNodeValue(element, L"./@slaveAddress", true);
        // It is kept as written.
        if (!isStored || !read.slaveAddress.empty()) CConversions::to_unsigned_long(read.slaveAddress);
        read.readAccess = CXMLUtilities::GetNodeValue(element, L"./@fdt:readAccess", false);
        read.writeAccess = CXMLUtilities::GetNodeValue(element, L"./@fdt:writeAccess", false);
    }
    std::lock_guard lock(lock_);
    values_ = read;
}

CSlaveAddressInfo::Values CSlaveAddressInfo::GetValues() {
    std::lock_guard lock(lock_);
    return values_;
}

std::wstring CSlaveAddressInfo::BuildXML() {
    const Values values = GetValues();
    return BuildDocument(L"SlaveAddress", {{L"slaveAddress", values.slaveAddress}}, values.readAccess,
                         values.writeAccess);
}

bool CSlaveAddressInfo::IsEqual(CBusInformation& other) {
    bool equal = false;
    LogFailures({}, [&] {
        equal = GetValues().slaveAddress == dynamic_cast<CSlaveAddressInfo&>(other).GetValues().slaveAddress;
    });
    return equal;
}

std::unique_ptr<CBusInformation> CSlaveAddressInfo::Clone() {
    auto copy = std::make_unique<CSlaveAddressInfo>();
    copy->values_ = GetValues();
    return copy;
}
