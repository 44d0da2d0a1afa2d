/*
 * Runs one scenario for each schema version in fdtVersions: a CUserInfo that knows nothing refuses
 * a document without user information, takes a valid one, and then refuses a last one.
 */
#include "dtm/documents/UserInfo.h"

#include "dtm/documents/SchemaTest.h"
#include "dtm/runtime/BaseException.h"
#include "dtm/runtime/FdtEnumerations.h"

namespace {

using UserInfoTest = EachSchemaTest;
INSTANTIATE_TEST_SUITE_P(Schemas, UserInfoTest, fdtVersions);

std::wstring UserDocument(const std::wstring& uri) {
    return L"<FDT xmlns='" + uri + L"'><FDTUserInformation userLevel='maintenance' administrator='0' " +
           L"oemService='1'/></FDT>";
}

}  // namespace

TEST_P(UserInfoTest, OnlyUserInformationGrantsRights) {
    CUserInfo user;
    EXPECT_EQ(user.GetUserLevel(), UserLevel::Observer);
    EXPECT_THROW(user.IsAdministrator(), CBaseException);
    EXPECT_THROW(user.LoadFromXML(L"<FDT userLevel='planningEngineer'/>"), CBaseException);
    EXPECT_EQ(user.GetUserLevel(), UserLevel::Observer);

    user.LoadFromXML(UserDocument(L"x-schema:FDTUserInformationSchema.xml"));
    EXPECT_EQ(user.GetUserLevel(), UserLevel::Maintenance);
    EXPECT_FALSE(user.IsAdministrator());
    EXPECT_TRUE(user.IsOEMService());
    // The same element under another schema's namespace does not count as user information: the
    // load throws, and the rights from the document before it stay in force.
    EXPECT_THROW(user.LoadFromXML(UserDocument(L"x-schema:FDTDataTypesSchema.xml")), CBaseException);
    EXPECT_EQ(user.GetUserLevel(), UserLevel::Maintenance);
}
