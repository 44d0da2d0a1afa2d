/*
 * Builds documents with CreateCommunicationErrorXML, parses them again and checks the nodes by
 * XPath, once with the texts empty and once with all of them filled.
 */
#include "dtm/runtime/CommunicationErrorXML.h"

#include <gtest/gtest.h>

#include "dtm/runtime/ComApartment.h"
#include "dtm/runtime/FdtEnumerations.h"
#include "dtm/runtime/XMLLoader.h"

namespace {

TEST(CommunicationErrorXML, NamesOnlyWhatIsKnown) {
    // Declared first and so destroyed last, after the document and the nodes, which are COM
    // objects.
    ComApartment apartment;
    const std::wstring text = CreateCommunicationErrorXML(CommunicationError::Timeout, L"", L"", L"", L"");
    const IXMLDOMDocument2Ptr document =
        GetXMLLoader().LoadFromString(text, false, GetFdtCommonNamespaceManager());
    const IXMLDOMNodePtr error = document->selectSingleNode(L"/FDT/fdt:CommunicationError");
    ASSERT_TRUE(error) << text.c_str();
    // With no namespace URI the root must stay without one; that is also why the XPath above can
    // name FDT without a prefix.
    EXPECT_EQ(document->GetdocumentElement()->GetnamespaceURI(), L"");
    EXPECT_EQ(error->selectSingleNode(L"@communicationError")->Gettext(), L"timeout");
    EXPECT_EQ(error->selectSingleNode(L"@tag")->Gettext(), L"");
    EXPECT_FALSE(error->selectSingleNode(L"@errorCode"));
    EXPECT_FALSE(error->selectSingleNode(L"@descriptor"));
}

TEST(CommunicationErrorXML, KeepsTextsOfAnyKind) {
    ComApartment apartment;
    // Quotes, angle brackets and the ampersand have a meaning in XML, so they come back unchanged
    // only if they were escaped on writing.
    const std::wstring text = CreateCommunicationErrorXML(CommunicationError::DtmSpecific, L"Valve '7'",
                                                          L"0A", L"<&\">", L"x-schema:FDTResponseSchema.xml");
    const IXMLDOMDocument2Ptr document =
        GetXMLLoader().LoadFromString(text, false, GetFdtCommonNamespaceManager());
    EXPECT_EQ(document->GetdocumentElement()->GetnamespaceURI(), L"x-schema:FDTResponseSchema.xml");
    EXPECT_EQ(document->selectSingleNode(L"//@tag")->Gettext(), L"Valve '7'");
    EXPECT_EQ(document->selectSingleNode(L"//@errorCode")->Gettext(), L"0A");
    EXPECT_EQ(document->selectSingleNode(L"//fdt:CommunicationError/@descriptor")->Gettext(), L"<&\">");
}

}  // namespace
