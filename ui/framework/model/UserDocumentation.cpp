/*
 * Turns the stored function id and text into XML by filling a fixed skeleton through the DOM.
 */
#include "ui/framework/model/UserDocumentation.h"

#include "ui/framework/GlobalUtilities.h"

std::wstring CUserDocumentation::GetXml() const {
    const IXMLDOMDocument2Ptr document = CGlobalUtilities::LoadXml(
        L"<UserDocumentation functionId='0'><DocumentationData/></UserDocumentation>");
    CGlobalUtilities::SetNodeValue(document, L"//UserDocumentation/@functionId",
                                   std::to_wstring(functionId_));
    // Set as node text, so the DOM escapes markup characters in it.
    document->selectSingleNode(L"//DocumentationData")->Puttext(_bstr_t(documentation_));
    return document->Getxml().str();
}
