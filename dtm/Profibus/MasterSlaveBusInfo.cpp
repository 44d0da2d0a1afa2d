#include "dtm/Profibus/MasterSlaveBusInfo.h"

#include "dtm/runtime/CatchLadder.h"
#include "dtm/runtime/Conversions.h"
#include "dtm/runtime/XMLUtilities.h"

void CMasterSlaveBusInfo::Read(IXMLDOMDocument2* document, bool isStored) {
    const auto value = [&](const wchar_t* attribute, bool required) {
        return CXMLUtilities::GetNodeValue(
            document, _bstr_t(L"//BusInformation/MasterSlaveBus/@") + attribute, required);
    };
    Values read;
    if (document->selectSingleNode(L"//BusInformation")) {
        read.busAddress = value(L"busAddress", true);
        if (!isStored || !read.busAddress.empty()) {
            read.busAddress = std::to_wstring(CConversions::to_unsigned_long(read.busAddress));
        }
        read.busMasterConfigurationPart = value(L"busMasterConfigurationPart", true);
        read.readAccess = value(L"fdt:readAccess", false);
        read.writeAccess = value(L"fdt:writeAccess", false);
    }
    std::lock_guard lock(lock_);
    values_ = read;
}

CMasterSlaveBusInfo::Values CMasterSlaveBusInfo::GetValues() {
    std::lock_guard lock(lock_);
    return values_;
}

std::wstring CMasterSlaveBusInfo::BuildXML() {
    const Values values = GetValues();
    return BuildDocument(L"MasterSlaveBus",
                         {{L"busAddress", values.busAddress},
                          {L"busMasterConfigurationPart", values.busMasterConfigurationPart}},
                         values.readAccess, values.writeAccess);
}

bool CMasterSlaveBusInfo::IsEqual(CBusInformation& other) {
    bool equal = false;
    LogFailures({}, [&] {
        auto& bus = dynamic_cast<CMasterSlaveBusInfo&>(other);
        equal = GetBusAddress() == bus.GetBusAddress() &&
                GetBusMasterConfigurationPart() == bus.GetBusMasterConfigurationPart();
    });
    return equal;
}

std::unique_ptr<CBusInformation> CMasterSlaveBusInfo::Clone() {
    auto copy = std::make_unique<CMasterSlaveBusInfo>();
    copy->values_ = GetValues();
    return copy;
}

BYTE CMasterSlaveBusInfo::GetBusAddress() {
    return ConvertFailures([&] { return CConversions::to_byte(GetValues().busAddress); });
}

void CMasterSlaveBusInfo::SetBusAddress(BYTE address) {
    Change(&Values::busAddress, CConversions::to_string(address));
}

void CMasterSlaveBusInfo::SetBusMasterConfigurationPart(const std::wstring& text) {
    Change(&Values::busMasterConfigurationPart, text);
}

void CMasterSlaveBusInfo::Change(std::wstring Values::*value, const std::wstring& text) {
    {
        std::lock_guard lock(lock_);
        if (values_.*value == text) return;
        values_.*value = text;
    }
    modified_ = true;
}
