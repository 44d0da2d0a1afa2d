/*
 * A gtest fixture that starts COM before each test and ends it afterwards, makes and loads
 * documents, and turns their texts into UTF-8 for comparison.
 */
#pragma once

#include <gtest/gtest.h>
#include <string>

#include "platform/com/Apartment.h"
#include "platform/system/Text.h"
#include "platform/xml/Dom.h"

// What the tests of this folder share: documents, and their texts as gtest prints them.

class DomTest : public testing::Test {
protected:
    void SetUp() override { CoInitialize(nullptr); }
    // Runs after the test body, so interface pointers local to the body are released before COM
    // ends.
    void TearDown() override { CoUninitialize(); }

    static IXMLDOMDocument2Ptr NewDocument() {
        IXMLDOMDocument2Ptr document;
        EXPECT_EQ(document.CreateInstance(CLSID_DOMDocument30), S_OK);
        return document;
    }
    static IXMLDOMDocument2Ptr Load(const _bstr_t& text) {
        IXMLDOMDocument2Ptr document = NewDocument();
        // A failed load is reported with the parser's reason, but the test goes on.
        EXPECT_TRUE(document->loadXML(text)) << Text(document->GetparseError()->Getreason());
        return document;
    }

    static std::string Text(const _bstr_t& text) { return ToUtf8(text.view()); }
    static std::string Xml(IXMLDOMNode* node) { return node ? Text(node->Getxml()) : "none"; }
};
