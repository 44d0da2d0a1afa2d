#include "dtm/Profibus/DPV1XMLBuilder.h"

#include "platform/xml/Dom.h"

namespace {

std::wstring Attribute(const wchar_t* name, std::wstring_view value) {
    return std::wstring(L" ") + name + L"='" + EscapeXmlAttribute(value) + L"'";
}

std::wstring Attribute(const wchar_t* name, BYTE value) {
    return std::wstring(L" ") + name + L"='" + std::to_wstring(value) + L"'";
}

std::wstring ReferenceAttribute(const _bstr_t& communicationReference) {
    return Attribute(L"communicationReference", communicationReference.view());
}

// The requests are joined as text: one goes out for every record that is read or written.
_bstr_t Document(const std::wstring& request) {
    return L"<?xml version='1.0' ?>"
           L"<FDT xmlns='x-schema:FDTProfibusDPV1CommunicationSchema.xml'"
           L" xmlns:fdt='x-schema:FDTDataTypesSchema.xml'"
           L" xmlns:fdtparam='x-schema:DTMParameterSchema.xml'>" +
           request + L"</FDT>";
}

}  // namespace

_bstr_t CDPV1XMLBuilder::BuildConnectRequest(BYTE busAddress, BYTE api, const std::wstring& systemTag) const {
    const bool tellsTag = schemaVersion_.Compare(1, 2, 1, 0) >= 0 && !systemTag.empty();
    return Document(L"<ConnectRequest" + Attribute(L"api", api) + Attribute(L"busAddress", busAddress) +
                    (tellsTag ? Attribute(L"fdt:systemTag", systemTag) : L"") + L"/>");
}

_bstr_t CDPV1XMLBuilder::BuildDisconnectRequest(BYTE busAddress, BYTE api,
                                                const _bstr_t& communicationReference) const {
    return Document(L"<DisconnectRequest" + Attribute(L"api", api) + Attribute(L"busAddress", busAddress) +
                    ReferenceAttribute(communicationReference) + L"/>");
}

_bstr_t CDPV1XMLBuilder::BuildReadRequest(BYTE slot, BYTE index,
                                          const _bstr_t& communicationReference) const {
    return Document(L"<ReadRequest" + Attribute(L"slot", slot) + Attribute(L"index", index) +
                    ReferenceAttribute(communicationReference) + L"/>");
}

_bstr_t CDPV1XMLBuilder::BuildWriteRequest(BYTE slot, BYTE index, const _bstr_t& communicationReference,
                                           const std::wstring& data) const {
    return Document(L"<WriteRequest" + Attribute(L"slot", slot) + Attribute(L"index", index) +
                    ReferenceAttribute(communicationReference) + L"><fdt:CommunicationData" +
                    Attribute(L"byteArray", data) + L"/></WriteRequest>");
}

_bstr_t CDPV1XMLBuilder::BuildAbortRequest(const _bstr_t& communicationReference) const {
    return Document(L"<Abort" + ReferenceAttribute(communicationReference) + L"/>");
}
