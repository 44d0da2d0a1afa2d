#pragma once

#include <string>
#include <vector>

#include "DeviceModel/IExportService.h"
#include "platform/system/Types.h"
#include "platform/xml/Dom.h"

class CPrimitiveParameter;
class IAuditService;
class ICommonServices;
class IParameters;

// Writes the exported parameters of the offline data set into the DTM's parameter document, as
// ExportedVariables/fdt:DtmVariables with an fdt:DtmVariable each, and takes values from such a document.
class CExportServiceBase : public IExportService {
public:
    // Everything stays the caller's; the audit service may be null.
    CExportServiceBase(ICommonServices& commonServices, IParameters& parameters, IAuditService* auditService)
        : commonServices_(commonServices), parameters_(parameters), auditService_(auditService) {}

    bool AddExportedParameter(ULONG parameterId) override;
    void WriteExportedVariables(CDTMParameterDocumentImpl& document) override;
    void ReadExportedParameters(CDTMParameterDocumentImpl& document) override;

protected:
    ICommonServices& commonServices_;
    IParameters& parameters_;

private:
    void WriteVariables(IXMLDOMDocument2* document);
    void ReadExportedVariable(IXMLDOMNode* variable);
    void ApplyValue(IXMLDOMNode* variable, CPrimitiveParameter& parameter, const std::wstring& name);
    void LogChange(const std::wstring& name, const std::wstring& before, const std::wstring& after);

    IAuditService* const auditService_;
    std::vector<ULONG> exportedIds_;  // in the order of the document
};
