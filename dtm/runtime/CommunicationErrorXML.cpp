/*
 * Writes and recognises the FDT document of a failed communication: one function builds it node by
 * node and returns its text, the other parses an answer and searches it by XPath.
 */
#include "dtm/runtime/CommunicationErrorXML.h"

#include "dtm/runtime/FdtEnumerations.h"
#include "dtm/runtime/XMLLoader.h"
#include "dtm/runtime/XMLNodeBuilder.h"
#include "dtm/runtime/XMLUtilities.h"

std::wstring CreateCommunicationErrorXML(LONG error, const std::wstring& tag, const std::wstring& errorCode,
                                         const std::wstring& descriptor, const std::wstring& namespaceUri) {
    XMLNodeBuilder builder;
    if (namespaceUri.empty()) {
        builder.AddPlainElement(L"FDT");
    } else {
        builder.AddElement(L"FDT", namespaceUri);
    }
    builder.AddElement(L"CommunicationError", FDT_DATA_TYPES);
    // A number outside the enumeration leaves this attribute empty, since CommunicationErrorToText
    // has no fallback text.
    builder.SetAttribute(L"communicationError", CommunicationErrorToText(error));
    builder.SetAttribute(L"tag", tag);
    if (!errorCode.empty()) builder.SetAttribute(L"errorCode", errorCode);
    if (!descriptor.empty()) builder.SetAttribute(L"descriptor", descriptor);
    return builder.GetDocument()->Getxml().str();
}

bool HasCommunicationError(const _bstr_t& response) {
    constexpr CNamespaceManager namespaces(L"xmlns:fdt='x-schema:FDTDataTypesSchema.xml'");
    const IXMLDOMDocument2Ptr document = GetXMLLoader().LoadFromString(response, false, namespaces);
    // The prefix is bound to the data types namespace, without which the element would not match;
    // the attribute has no namespace and counts under any element.
    return document->selectSingleNode(L"//fdt:CommunicationError") ||
           document->selectSingleNode(L"//@communicationError");
}
