#include "dtm/documents/AuditTrailEvent.h"

#include "dtm/runtime/CatchLadder.h"
#include "dtm/runtime/XMLLoader.h"
#include "dtm/runtime/XMLUtilities.h"

namespace {

// In the order of CAuditTrailEvent::Kind.
constexpr const wchar_t* events[] = {
    L"<AuditTrailFunctionEvent fdt:display=''/>",
    L"<AuditTrailVariableEvent fdt:name=''>"
    L"<ChangedFrom><AuditTrailVariable fdt:display=''/></ChangedFrom>"
    L"<ChangedTo><AuditTrailVariable fdt:display=''/></ChangedTo></AuditTrailVariableEvent>",
    L"<AuditTrailDeviceStatusEvent fdt:statusFlag=''/>",
};

}  // namespace

void CAuditTrailEvent::Create(LONG kind) {
    document_ = nullptr;
    LogFailures({}, [&] {
        if (kind < FunctionEvent || kind > DeviceStatusEvent) {
            throw CBaseException(FormatSourceLocation(), ErrorCode::InvalidXmlFormat);
        }
        document_ = GetXMLLoader().LoadFromString(
            L"<?xml version='1.0'?><FDT xmlns='x-schema:DTMAuditTrailSchema.xml' "
            L"xmlns:fdt='x-schema:FDTDataTypesSchema.xml'><AuditTrailEvent>" +
                std::wstring(events[kind]) + L"</AuditTrailEvent></FDT>",
            false, GetNullNamespaceManager());
    });
}

IXMLDOMDocument2* CAuditTrailEvent::GetDocument(const std::source_location& place) {
    if (!document_) throw CBaseException(FormatSourceLocation(place), ErrorCode::NotInitialized);
    return document_;
}

void CAuditTrailEvent::InitFunctionEvent(const std::wstring& display) {
    Create(FunctionEvent);
    CXMLUtilities::SetAttributeValue(GetDocument(), L"//AuditTrailFunctionEvent", L"fdt:display", display);
}

void CAuditTrailEvent::InitVariableEvent(const std::wstring& name, const std::wstring& oldDisplay,
                                         const std::wstring& newDisplay) {
    Create(VariableEvent);
    IXMLDOMDocument2* document = GetDocument();
    CXMLUtilities::SetAttributeValue(document, L"//AuditTrailVariableEvent", L"fdt:name", name);
    CXMLUtilities::SetAttributeValue(document, L"//ChangedFrom/AuditTrailVariable", L"fdt:display",
                                     oldDisplay);
    CXMLUtilities::SetAttributeValue(document, L"//ChangedTo/AuditTrailVariable", L"fdt:display", newDisplay);
}

std::wstring CAuditTrailEvent::GetXML() {
    const _bstr_t text = GetDocument()->Getxml();
    GetXMLLoader().Validate(L"CAuditTrailEvent::GetXML", text, true);
    return text.str();
}
