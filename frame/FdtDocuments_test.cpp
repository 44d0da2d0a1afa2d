/*
 * Parses a sample of each frame document with validation switched on, against the schemas in the
 * folder that the host reports for the given version. A failure prints the parser's reason.
 */
#include "frame/FdtDocuments.h"

#include <gtest/gtest.h>

#include "frame/Host.h"
#include "platform/system/Text.h"
#include "platform/xml/Dom.h"

// A document that breaks its schema would be refused by every DTM.
TEST(FdtDocuments, AreValidInBothVersions) {
    for (const FrameVersion version : {FrameVersion::v1_2, FrameVersion::v1_2_1}) {
        Host host(version);
        _bstr_t folder;
        host.Container()->GetXMLSchemaPath(folder.GetAddress());
        IXMLDOMSchemaCollectionPtr schemas;
        ASSERT_EQ(schemas.CreateInstance(CLSID_XMLSchemaCache30), S_OK);
        for (const wchar_t* name :
             {L"FDTUserInformationSchema.xml", L"FDTOperationPhaseSchema.xml", L"DTMFunctionCallSchema.xml",
              L"DTMChildNodesSchema.xml", L"FDTUserMessageSchema.xml"}) {
            // The key must equal the namespace that the documents declare, or the parser finds no
            // schema for them.
            schemas->add(_bstr_t(L"x-schema:") + name, folder + L"\\" + name);
        }
        // The tags with an ampersand and an apostrophe test the escaping; the empty list tests a
        // document without nodes.
        for (const std::wstring& text :
             {UserInformationDocument(L"observer"), OperationPhaseDocument(L"runtime"),
              FunctionCallDocument(12), UserAnswerDocument(L"buttonYes"),
              ChildNodesDocument({L"a & b", L"it's"}), ChildNodesDocument({})}) {
            IXMLDOMDocument2Ptr document;
            document.CreateInstance(CLSID_DOMDocument30);
            document->PutvalidateOnParse(true);
            // Schemas and validation have to be set before loadXML, which validates while it
            // parses.
            document->Putschemas(static_cast<IDispatch*>(schemas.GetInterfacePtr()));
            EXPECT_TRUE(document->loadXML(text)) << ToUtf8(document->GetparseError()->Getreason().str());
        }
    }
}
