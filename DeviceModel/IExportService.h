#pragma once

#include "platform/system/Types.h"

class CDTMParameterDocumentImpl;

// The parameters that the frame and other DTMs see in the DTM's parameter document.
class IExportService {
public:
    virtual ~IExportService() = default;

    virtual bool AddExportedParameter(ULONG parameterId) = 0;  // false when it is there already
    virtual void WriteExportedVariables(CDTMParameterDocumentImpl& document) = 0;  // nothing is thrown
    // Applies the document's values; throws at the first one that fails.
    virtual void ReadExportedParameters(CDTMParameterDocumentImpl& document) = 0;
};
