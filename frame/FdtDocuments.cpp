/*
 * Builds the XML documents that a frame passes to its DTMs. Each builder writes its own element
 * and lets Document wrap it in an FDT root, whose default namespace names the schema to validate
 * against.
 */
#include "frame/FdtDocuments.h"

#include "platform/xml/Dom.h"

namespace {

// The content goes in as it is, so callers must escape their texts first.
std::wstring Document(const wchar_t* schema, const std::wstring& content) {
    return std::wstring(L"<?xml version='1.0'?><FDT xmlns='x-schema:") + schema +
           L"' xmlns:fdt='x-schema:FDTDataTypesSchema.xml' xmlns:func='x-schema:DTMFunctionsSchema.xml'>" +
           content + L"</FDT>";
}

}  // namespace

std::wstring UserInformationDocument(const std::wstring& userLevel) {
    return Document(L"FDTUserInformationSchema.xml",
                    L"<FDTUserInformation userLevel='" + EscapeXmlAttribute(userLevel) + L"'/>");
}

std::wstring OperationPhaseDocument(const std::wstring& phase) {
    return Document(L"FDTOperationPhaseSchema.xml",
                    L"<FDTOperationPhase operationPhase='" + EscapeXmlAttribute(phase) + L"'/>");
}

std::wstring FunctionCallDocument(LONG functionId) {
    return Document(L"DTMFunctionCallSchema.xml",
                    L"<FDTFunctionCall func:functionId='" + std::to_wstring(functionId) + L"'/>");
}

std::wstring UserAnswerDocument(const std::wstring& button) {
    return Document(L"FDTUserMessageSchema.xml",
                    L"<FDTUserMessageResponse resultMessage='" + EscapeXmlAttribute(button) + L"'/>");
}

std::wstring ChildNodesDocument(const std::vector<std::wstring>& systemTags) {
    std::wstring nodes;
    // Tags may hold characters that XML reserves: "a & b" is written as "a &amp; b". An empty list
    // gives an FDT element without children.
    for (const std::wstring& tag : systemTags) {
        nodes += L"<DtmSystemTag systemTag='" + EscapeXmlAttribute(tag) + L"'/>";
    }
    return Document(L"DTMChildNodesSchema.xml", nodes);
}
