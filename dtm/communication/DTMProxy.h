#pragma once

#include <string>

#include "platform/com/ComPtr.h"

class CBusInformation;
class CDTMParameterDocumentImpl;
class IContainerServices;

// A child DTM, borrowed from the frame's topology when it is first needed and given back at the end.
class CDTMProxy {
public:
    CDTMProxy(IContainerServices* containerServices, std::wstring systemTag)
        : containerServices_(containerServices), systemTag_(std::move(systemTag)) {}
    ~CDTMProxy();
    CDTMProxy(const CDTMProxy&) = delete;
    CDTMProxy& operator=(const CDTMProxy&) = delete;

    IUnknownPtr LoadDTM();  // throws DtmNotFound when the topology does not have it
    void ReleaseDTM();

    // The child's parameter document, in and out.
    void GetBusInformation(CDTMParameterDocumentImpl& document);
    void SetParameterDocument(CDTMParameterDocumentImpl& document);
    // Written into the child's parameter document and read back; throws ParametersNotAccepted when the child
    // does not take it.
    void SetBusInformation(CBusInformation& busInformation);

private:
    IContainerServices* containerServices_;
    std::wstring systemTag_;
    IUnknownPtr dtm_;
};
