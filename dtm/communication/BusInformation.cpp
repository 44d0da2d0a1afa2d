#include "dtm/communication/BusInformation.h"

#include "dtm/HART/SlaveAddressInfo.h"
#include "dtm/Profibus/MasterSlaveBusInfo.h"
#include "dtm/communication/ProtocolId.h"
#include "dtm/runtime/CatchLadder.h"
#include "dtm/runtime/StringUtilities.h"
#include "dtm/runtime/XMLLoader.h"

void CBusInformation::LoadFromXML(const std::wstring& text) {
    ConvertFailures([&] {
        Read(GetXMLLoader().LoadFromString(text, false, GetNullNamespaceManager()), true);
        modified_ = false;
    });
}

void CBusInformation::Parse(const std::wstring& text) {
    ConvertFailures([&] {
        Read(GetXMLLoader().LoadFromString(text, false, GetNullNamespaceManager()), false);
        modified_ = true;
    });
}

IXMLDOMNodePtr CBusInformation::GetNode() {
    return ConvertFailures([&] {
        return GetXMLLoader()
            .LoadFromString(BuildXML(), false, GetNullNamespaceManager())
            ->selectSingleNode(L"//BusInformation")
            ->cloneNode(true);
    });
}

std::wstring CBusInformation::BuildDocument(
    const std::wstring& element, std::initializer_list<std::pair<const wchar_t*, std::wstring>> attributes,
    const std::wstring& readAccess, const std::wstring& writeAccess) {
    std::wstring text =
        L"<BusInformation xmlns='x-schema:DTMParameterSchema.xml' "
        L"xmlns:fdt='x-schema:FDTDataTypesSchema.xml' >\n<" +
        element + L" ";
    const auto add = [&](const std::wstring& name, const std::wstring& value) {
        text += name + L"='" + EscapeXmlAttribute(value) + L"' ";
    };
    for (const auto& [name, value] : attributes) add(name, value);
    if (!readAccess.empty()) add(L"fdt:readAccess", readAccess);
    if (!writeAccess.empty()) add(L"fdt:writeAccess", writeAccess);
    return text + L"/>\n</BusInformation>";
}

std::unique_ptr<CBusInformation> CreateBusInformation(const std::wstring& protocolId) {
    const auto is = [&](const wchar_t* id) { return CStringUtilities::IsEqual(protocolId, id, true); };
    if (is(ProtocolId::ProfibusDPV1)) return std::make_unique<CMasterSlaveBusInfo>();
    if (is(ProtocolId::Hart)) return std::make_unique<CSlaveAddressInfo>();
    return nullptr;
}
