#include "dtm/documents/AuditTrailEvent.h"

#include "dtm/runtime/BaseException.h"
#include "dtm/runtime/XMLLoader.h"
#include "dtm/runtime/XMLUtilities.h"

namespace {

IXMLDOMDocument2Ptr LoadTemplate(const std::wstring& event) {
    return GetXMLLoader().LoadFromString(
        L"<?xml version='1.0'?><FDT xmlns='x-schema:DTMAuditTrailSchema.xml' "
        L"xmlns:fdt='x-schema:FDTDataTypesSchema.xml'><AuditTrailEvent>" +
            event + L"</AuditTrailEvent></FDT>",
        false, GetNullNamespaceManager());
}

}  // namespace

void CAuditTrailEvent::InitFunctionEvent(const std::wstring& display) {
    document_ = LoadTemplate(L"<AuditTrailFunctionEvent fdt:display=''/>");
    CXMLUtilities::SetAttributeValue(document_, L"//AuditTrailFunctionEvent", L"fdt:display", display);
}

void CAuditTrailEvent::InitVariableEvent(const std::wstring& name, const std::wstring& oldDisplay,
                                         const std::wstring& newDisplay) {
    document_ = LoadTemplate(
        L"<AuditTrailVariableEvent fdt:name=''>"
        L"<ChangedFrom><AuditTrailVariable fdt:display=''/></ChangedFrom>"
        L"<ChangedTo><AuditTrailVariable fdt:display=''/></ChangedTo></AuditTrailVariableEvent>");
    CXMLUtilities::SetAttributeValue(document_, L"//AuditTrailVariableEvent", L"fdt:name", name);
    CXMLUtilities::SetAttributeValue(document_, L"//ChangedFrom/AuditTrailVariable", L"fdt:display",
                                     oldDisplay);
    CXMLUtilities::SetAttributeValue(document_, L"//ChangedTo/AuditTrailVariable", L"fdt:display",
                                     newDisplay);
}

std::wstring CAuditTrailEvent::GetXML() {
    if (!document_) throw CBaseException(FormatSourceLocation(), ErrorCode::NotInitialized);
    const _bstr_t text = document_->Getxml();
    GetXMLLoader().Validate(L"CAuditTrailEvent::GetXML", text, true);
    return text.str();
}
