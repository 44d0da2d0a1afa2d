#include "dtm/Profibus/MasterSlaveBusInfo.h"

#include "dtm/runtime/CatchLadder.h"
#include "dtm/runtime/Conversions.h"
#include "dtm/runtime/XMLUtilities.h"

void CMasterSlaveBusInfo::Read(IXMLDOMDocument2* document, bool isStored) {
    const auto value = [&](const wchar_t* attribute, bool required) {
        return CXMLUtilities::GetNodeValue(
            document, _bstr_t(L"//BusInformation/MasterSlaveBus/@") + attribute, required);
    };
    CMasterSlaveBusInfo read;
    if (document->selectSingleNode(L"//BusInformation")) {
        read.busAddress_ = value(L"busAddress", true);
        if (!isStored || !read.busAddress_.empty()) {
            read.busAddress_ = std::to_wstring(CConversions::to_unsigned_long(read.busAddress_));
        }
        read.busMasterConfigurationPart_ = value(L"busMasterConfigurationPart", true);
        read.readAccess_ = value(L"fdt:readAccess", false);
        read.writeAccess_ = value(L"fdt:writeAccess", false);
    }
    *this = read;
}

std::wstring CMasterSlaveBusInfo::BuildXML() {
    return BuildDocument(
        L"MasterSlaveBus",
        {{L"busAddress", busAddress_}, {L"busMasterConfigurationPart", busMasterConfigurationPart_}},
        readAccess_, writeAccess_);
}

bool CMasterSlaveBusInfo::IsEqual(CBusInformation& other) {
    bool equal = false;
    LogFailures({}, [&] {
        auto& bus = dynamic_cast<CMasterSlaveBusInfo&>(other);
        equal = GetBusAddress() == bus.GetBusAddress() &&
                busMasterConfigurationPart_ == bus.busMasterConfigurationPart_;
    });
    return equal;
}

std::unique_ptr<CBusInformation> CMasterSlaveBusInfo::Clone() {
    auto copy = std::make_unique<CMasterSlaveBusInfo>(*this);
    copy->modified_ = true;
    return copy;
}

BYTE CMasterSlaveBusInfo::GetBusAddress() {
    return ConvertFailures([&] { return CConversions::to_byte(busAddress_); });
}

void CMasterSlaveBusInfo::SetBusAddress(BYTE address) {
    const std::wstring text = CConversions::to_string(address);
    if (text == busAddress_) return;
    busAddress_ = text;
    modified_ = true;
}

void CMasterSlaveBusInfo::SetBusMasterConfigurationPart(const std::wstring& text) {
    if (text == busMasterConfigurationPart_) return;
    busMasterConfigurationPart_ = text;
    modified_ = true;
}
