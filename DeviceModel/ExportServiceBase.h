#pragma once

#include <vector>

#include "DeviceModel/IExportService.h"
#include "platform/xml/Dom.h"

class CDTMBase;
class IAuditService;
class ICommonServices;
class IParameters;

// Writes the exported parameters into the DTM's parameter document and takes their values from one.
class CExportServiceBase : public IExportService {
public:
    // Everything stays the caller's; the audit service may be null.
    CExportServiceBase(ICommonServices& commonServices, IParameters& parameters, IAuditService* auditService,
                       CDTMBase& dtmBase)
        : commonServices_(commonServices),
          parameters_(parameters),
          auditService_(auditService),
          dtmBase_(dtmBase) {}

    bool AddExportedParameter(ULONG parameterId) override;
    void WriteExportedVariables(CDTMParameterDocumentImpl& document) override;
    void ReadExportedParameters(CDTMParameterDocumentImpl& document) override;

protected:
    ICommonServices& commonServices_;
    IParameters& parameters_;
    IAuditService* auditService_;
    CDTMBase& dtmBase_;

private:
    std::vector<LONG> exportedIds_;  // in the order of the document
};
