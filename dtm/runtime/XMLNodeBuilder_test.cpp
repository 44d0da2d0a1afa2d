/*
 * Builds a small tree, reads it back from its text through XMLNodeCursor, and so checks nesting,
 * namespaces and escaping together.
 */
#include "dtm/runtime/XMLNodeBuilder.h"

#include <gtest/gtest.h>

#include "dtm/runtime/ComApartment.h"
#include "dtm/runtime/XMLNodeCursor.h"

TEST(XMLNodeBuilder, BuildsADocumentElementByElement) {
    const ComApartment apartment;
    XMLNodeBuilder builder;
    builder.AddElement(L"FDT", L"x-schema:DTMStateSchema.xml");
    builder.AddPlainElement(L"List");
    builder.AddPlainElement(L"Item");
    builder.SetAttribute(L"name", L"first");
    // Goes back to List; otherwise the second Item would stand inside the first.
    builder.MoveToParent();
    builder.AddPlainElement(L"Item");
    builder.SetAttribute(L"name", L"a<b");

    XMLNodeCursor cursor;
    // The query has no prefix and finds both items, as they are in no namespace although FDT is in
    // one.
    cursor.Load(builder.GetDocument()->Getxml(), L"//Item/@name", false, GetNullNamespaceManager());
    EXPECT_FALSE(cursor.GetNode());
    for (const wchar_t* name : {L"first", L"a<b"}) {
        ASSERT_TRUE(cursor.Next());
        EXPECT_EQ(cursor.GetNode()->Gettext(), name);
    }
    EXPECT_FALSE(cursor.Next());
    EXPECT_FALSE(cursor.GetNode());

    EXPECT_THROW(XMLNodeBuilder().SetAttribute(L"a", L"b"), _com_error) << "there is no element yet";
}
