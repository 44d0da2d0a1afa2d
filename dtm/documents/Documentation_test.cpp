/*
 * Builds one documentation with nested lists, ranges, a unit and status flags, then checks that it
 * is valid under the schemas of both FDT versions and that its parts stand in the expected order.
 */
#include "dtm/documents/Documentation.h"

#include "dtm/documents/SchemaTest.h"
#include "dtm/runtime/BaseException.h"

namespace {

using DocumentationTest = EachSchemaTest;
INSTANTIATE_TEST_SUITE_P(Schemas, DocumentationTest, fdtVersions);

}  // namespace

TEST_P(DocumentationTest, HoldsListsInLists) {
    CDocumentation documentation;
    EXPECT_THROW(documentation.AddDocumentVariable(L"a", L"b", 0), CBaseException);
    documentation.Initialize(L"Title", L"DTM", L"V", L"1", L"", L"Device");
    // A list exists by now, but no variable that could take the unit.
    EXPECT_THROW(documentation.AddUnit(L"Nm"), CBaseException);
    documentation.PushVariableList(L"Torque");
    documentation.AddDocumentVariable(L"Limit", L"5", 0);
    documentation.AddRange(L"0", L"9");
    documentation.AddRange(L"", L"99");
    documentation.AddRange(L"", L"");
    documentation.AddUnit(L"Nm");
    documentation.PushVariableList(L"Inner");
    // XML 1.0 cannot hold these control characters; a question mark is expected in their place.
    documentation.AddDocumentVariable(L"Control \x01 character", L"\x02", 2);
    documentation.PopVariableList();
    documentation.AddDocumentVariable(L"After", L"7", 0);
    documentation.PopVariableList();
    // The call before returned from Torque to the outer list; this one finds no list around it and
    // must stay there.
    documentation.PopVariableList();
    documentation.AddDocumentVariable(L"Outside", L"8", 1);

    const std::wstring text = documentation.GetXML();
    EXPECT_EQ(GetFault(text), L"") << text;
    // Inner comes before Limit although it was added later, and the newer range before the older.
    // The quotes keep "9" from matching inside "99".
    const wchar_t* const order[] = {L"Torque",
                                    L"Inner",
                                    L"\"?\" fdt:statusFlag=\"error\"",
                                    L"Limit",
                                    L"Nm",
                                    L"\"99\"",
                                    L"\"9\"",
                                    L"After",
                                    L"</DocumentVariables>",
                                    L"\"8\" fdt:statusFlag=\"warning\""};
    std::size_t position = 0;
    for (const wchar_t* part : order) {
        // Each search starts at the previous hit, so a part that stands too early is not found.
        position = text.find(part, position);
        EXPECT_NE(position, std::wstring::npos) << part;
    }
}
