#include "dtm/HART/SlaveAddressInfo.h"

#include "dtm/runtime/CatchLadder.h"
#include "dtm/runtime/Conversions.h"
#include "dtm/runtime/XMLUtilities.h"

void CSlaveAddressInfo::Read(IXMLDOMDocument2* document, bool isStored) {
    CSlaveAddressInfo read;
    if (const IXMLDOMNodePtr element = document->selectSingleNode(L"//BusInformation/SlaveAddress")) {
        read.slaveAddress_ = CXMLUtilities::GetNodeValue(element, L"./@slaveAddress", true);
        // It is kept as written.
        if (!isStored || !read.slaveAddress_.empty()) CConversions::to_unsigned_long(read.slaveAddress_);
        read.readAccess_ = CXMLUtilities::GetNodeValue(element, L"./@fdt:readAccess", false);
        read.writeAccess_ = CXMLUtilities::GetNodeValue(element, L"./@fdt:writeAccess", false);
    }
    *this = read;
}

std::wstring CSlaveAddressInfo::BuildXML() {
    return BuildDocument(L"SlaveAddress", {{L"slaveAddress", slaveAddress_}}, readAccess_, writeAccess_);
}

bool CSlaveAddressInfo::IsEqual(CBusInformation& other) {
    bool equal = false;
    LogFailures({}, [&] { equal = slaveAddress_ == dynamic_cast<CSlaveAddressInfo&>(other).slaveAddress_; });
    return equal;
}

std::unique_ptr<CBusInformation> CSlaveAddressInfo::Clone() {
    auto copy = std::make_unique<CSlaveAddressInfo>(*this);
    copy->modified_ = true;
    return copy;
}
