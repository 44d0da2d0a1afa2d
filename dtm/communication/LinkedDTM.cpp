#include "dtm/communication/LinkedDTM.h"

#include "dtm/communication/BusInformation.h"
#include "dtm/communication/DTMProxy.h"
#include "dtm/documents/DTMParameterDocumentImpl.h"
#include "dtm/runtime/CatchLadder.h"
#include "dtm/runtime/XMLUtilities.h"

CLinkedDTM::CLinkedDTM(IContainerServices* containerServices, std::wstring systemTag,
                       std::unique_ptr<CBusInformation> busInformation)
    : containerServices_(containerServices),
      systemTag_(std::move(systemTag)),
      busInformation_(std::move(busInformation)) {}

CLinkedDTM::~CLinkedDTM() = default;

bool CLinkedDTM::Initialize() {
    return LogFailures({}, [&] {
        CDTMProxy child(containerServices_, systemTag_);
        CDTMParameterDocumentImpl document;
        child.GetBusInformation(document);
        const IXMLDOMDocument2Ptr parameters = document.GetDocument();
        tag_ = CXMLUtilities::GetNodeValue(parameters, L"//DtmDevice/@fdt:tag", false);
        deviceTypeName_ = CXMLUtilities::GetNodeValue(
            parameters, L"//fdt:DtmDeviceType/fdt:VersionInformation/@name", false);
        document.ReadBusInformation(*busInformation_);
    });
}

void CLinkedDTM::SetBusInformation(const std::wstring& xml) {
    CDTMProxy child(containerServices_, systemTag_);
    const std::unique_ptr<CBusInformation> wanted = busInformation_->Clone();
    wanted->Parse(xml);
    child.SetBusInformation(*wanted);
    Initialize();
}

std::wstring CLinkedDTM::GetBusInformation() {
    return busInformation_->BuildXML();
}
