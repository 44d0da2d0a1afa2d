// The documents of the user, the documentation, the audit trail and other DTMs' parameters.

#include "dtm/communication/BusInformation.h"
#include "dtm/documents/AuditTrailEvent.h"
#include "dtm/documents/DTMParameterDocumentImpl.h"
#include "dtm/documents/Documentation.h"
#include "dtm/documents/SchemaTest.h"
#include "dtm/documents/UserInfo.h"
#include "dtm/runtime/BaseException.h"
#include "dtm/runtime/FdtEnumerations.h"
#include "dtm/runtime/LanguageSupport.h"

namespace {

// The base constructor has already loaded the schemas of FDT 1.2.1; Use drops them and loads those
// of the parameter.
class SmallDocuments : public SchemaTest, public testing::WithParamInterface<const wchar_t*> {
protected:
    SmallDocuments() { Use(GetParam()); }
};

INSTANTIATE_TEST_SUITE_P(BothVersions, SmallDocuments, testing::Values(L"fdt1.2", L"fdt1.2.1"));

// The content is the same for each namespace, so a different outcome can only come from the
// namespace.
std::wstring UserDocument(const std::wstring& uri) {
    return L"<FDT xmlns='" + uri + L"'><FDTUserInformation userLevel='maintenance' administrator='0' " +
           L"oemService='1'/></FDT>";
}

}  // namespace

TEST_P(SmallDocuments, OnlyUserInformationGrantsRights) {
    CUserInfo user;
    // Without a document the level falls back to Observer, while the question for a single right
    // throws.
    EXPECT_EQ(user.GetUserLevel(), UserLevel::Observer);
    EXPECT_THROW(user.IsAdministrator(), CBaseException);
    // The level is readable, but the root lacks the namespace of user information, so it must not
    // count.
    EXPECT_THROW(user.LoadFromXML(L"<FDT userLevel='planningEngineer'/>"), CBaseException);
    EXPECT_EQ(user.GetUserLevel(), UserLevel::Observer);

    user.LoadFromXML(UserDocument(L"x-schema:FDTUserInformationSchema.xml"));
    EXPECT_EQ(user.GetUserLevel(), UserLevel::Maintenance);
    EXPECT_FALSE(user.IsAdministrator());
    EXPECT_TRUE(user.IsOEMService());
    EXPECT_THROW(user.LoadFromXML(UserDocument(L"x-schema:FDTDataTypesSchema.xml")), CBaseException);
    // The refused document leaves the rights from the earlier one in force.
    EXPECT_EQ(user.GetUserLevel(), UserLevel::Maintenance);
}

TEST_P(SmallDocuments, DocumentationHoldsListsInLists) {
    CDocumentation documentation;
    EXPECT_THROW(documentation.AddDocumentVariable(L"a", L"b", 0), CBaseException);
    documentation.Initialize(L"Title", L"DTM", L"V", L"1", L"", L"Device");
    EXPECT_THROW(documentation.AddUnit(L"Nm"), CBaseException);
    documentation.PushVariableList(L"Torque");
    documentation.AddDocumentVariable(L"Limit", L"5", 0);
    documentation.AddRange(L"0", L"9");
    // A range needs only one bound; the next call has none and adds nothing.
    documentation.AddRange(L"", L"99");
    documentation.AddRange(L"", L"");
    documentation.AddUnit(L"Nm");
    documentation.PushVariableList(L"Inner");
    documentation.AddDocumentVariable(L"Control \x01 character", L"\x02", 2);
    documentation.PopVariableList();
    // Inner is closed, so this variable joins Torque again, behind Limit.
    documentation.AddDocumentVariable(L"After", L"7", 0);
    documentation.PopVariableList();
    // Already at the outer list, which a further call must not leave: Outside is still expected in
    // a valid document.
    documentation.PopVariableList();
    documentation.AddDocumentVariable(L"Outside", L"8", 1);

    const std::wstring text = documentation.GetXML();
    EXPECT_EQ(GetFault(text), L"") << _bstr_t(text).str().c_str();
    // Lists stand before variables, the unit before the ranges and the newest range first,
    // whatever the order of the calls.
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
        position = text.find(part, position);
        EXPECT_NE(position, std::wstring::npos) << _bstr_t(part).str().c_str();
    }
}

TEST_P(SmallDocuments, AuditTrailEventsAreValid) {
    CAuditTrailEvent event;
    EXPECT_THROW(event.GetXML(), CBaseException);
    event.InitFunctionEvent(L"Download");
    EXPECT_NE(event.GetXML().find(L"Download"), std::wstring::npos);
    // The last text carries a control character that XML 1.0 does not allow; GetXML must still
    // deliver a document.
    event.InitVariableEvent(L"Speed", L"1", L"2 \x03");
    EXPECT_NE(event.GetXML().find(L"Speed"), std::wstring::npos);
    // The variable event replaces the function event and is not added to it.
    EXPECT_EQ(event.GetXML().find(L"Download"), std::wstring::npos);
    // After this call there is no event to write, although two were written before.
    event.Create(5);
    EXPECT_THROW(event.GetXML(), CBaseException);
}

TEST_P(SmallDocuments, ParametersOfOthersKeepTheirTexts) {
    GetLanguageSupport().SetText(L"KNOWN", L"known text");
    const std::unique_ptr<CBusInformation> bus =
        CreateBusInformation(L"036d1499-387b-11d4-86e1-00e0987270b9");
    CDTMParameterDocumentImpl document;
    // No template is loaded yet, so there is no document to work on and the call fails with a COM
    // error.
    EXPECT_THROW(document.SetBusInformation(*bus), _com_error);
    // Three texts in braces are treated differently: only {KNOWN} has a text in the language
    // support. The identifier and the tag merely look alike and have to stay as they are.
    document.LoadTemplate(
        L"<FDT xmlns='x-schema:DTMParameterSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml' "
        L"fdt:storageState='persistent' fdt:dataSetState='default'>"
        L"<fdt:DtmDeviceType subDeviceType='{036D1499-387B-11D4-86E1-00E0987270B9}'>"
        L"<fdt:VersionInformation name='T' vendor='{KNOWN}'/></fdt:DtmDeviceType><DtmDevice fdt:tag='{Pump "
        L"3}'/></FDT>");
    // Removes the text before the document is written. That "known text" still appears below shows
    // that it was put in during loading.
    GetLanguageSupport().Clear();
    EXPECT_EQ(document.GetTag(), L"{Pump 3}");
    // A tag set later keeps its braces too.
    document.SetTag(L"{Pump 4}");
    document.SetDataSetState(DataSetState::ValidModified);
    const std::wstring text = document.GetXML();
    EXPECT_EQ(GetFault(text), L"");
    EXPECT_NE(text.find(L"{036D1499-387B-11D4-86E1-00E0987270B9}"), std::wstring::npos);
    EXPECT_NE(text.find(L"{Pump 4}"), std::wstring::npos);
    EXPECT_NE(text.find(L"\"known text\""), std::wstring::npos);
    EXPECT_EQ(document.GetDataSetState(), DataSetState::ValidModified);
    // The template has no exported variables, and neither setter may add some.
    EXPECT_FALSE(document.HasExportedVariables());
}
