/*
 * Checks the XML for a fresh object and for one filled with Set.
 */
#include "ui/framework/model/UserDocumentation.h"

#include <gtest/gtest.h>

#include "dtm/runtime/ComApartment.h"

TEST(UserDocumentation, IsWrittenAsXml) {
    // Comes first, since GetXml needs COM for its DOM document.
    ComApartment apartment;
    CUserDocumentation documentation;
    EXPECT_EQ(documentation.GetXml(),
              L"<UserDocumentation functionId=\"0\"><DocumentationData/></UserDocumentation>");
    // The ampersand has to come out escaped.
    documentation.Set(3, L"Greased & tested");
    EXPECT_EQ(
        documentation.GetXml(),
        L"<UserDocumentation functionId=\"3\"><DocumentationData>Greased &amp; tested</DocumentationData>"
        L"</UserDocumentation>");
}
