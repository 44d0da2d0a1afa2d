#include "dtm/communication/DtmDeviceList.h"

#include "dtm/runtime/BaseException.h"
#include "dtm/runtime/XMLLoader.h"

void CDtmDeviceList::SetXML(const std::wstring& text) {
    devices_.clear();
    document_ = nullptr;
    constexpr CNamespaceManager namespaces(L"xmlns:devList='x-schema:DTMDeviceListSchema.xml'");
    document_ = GetXMLLoader().LoadFromString(text, true, namespaces);
    const IXMLDOMNodeListPtr devices =
        document_->selectNodes(L"/FDT/DeviceList/Device|/devList:FDT/devList:DeviceList/devList:Device");
    while (const IXMLDOMNodePtr device = devices->nextNode()) AddDtmDevice(device);
}

void CDtmDeviceList::AddDtmDevice(CDtmDevice device) {
    if (!device) throw CBaseException(FormatSourceLocation(), ErrorCode::InvalidArgument);
    devices_.push_back(std::move(device));
}

std::wstring CDtmDeviceList::GetXML() {
    if (!document_) throw CBaseException(FormatSourceLocation(), ErrorCode::NotInitialized);
    return document_->Getxml().str();
}
