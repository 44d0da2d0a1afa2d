#pragma once

#include <string>

class IDTMStatus;

// The document in which the DTM describes itself and its device types to the frame.
class CDTMInformationDocumentImpl {
public:
    virtual ~CDTMInformationDocumentImpl() = default;

    // Gives the DTM's state when the document is written.
    void SetDTMStatus(IDTMStatus* status);
    std::wstring GetXML();
};
