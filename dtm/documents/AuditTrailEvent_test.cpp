#include "dtm/documents/AuditTrailEvent.h"

#include "dtm/documents/SchemaTest.h"
#include "dtm/runtime/BaseException.h"

namespace {

using testing::HasSubstr;
using testing::Not;

using AuditTrailEventTest = EachSchemaTest;
INSTANTIATE_TEST_SUITE_P(Schemas, AuditTrailEventTest, fdtVersions);

}  // namespace

TEST_P(AuditTrailEventTest, IsValidWithAnyText) {
    CAuditTrailEvent event;
    EXPECT_THROW(event.GetXML(), CBaseException);
    event.InitFunctionEvent(L"Download");
    EXPECT_THAT(event.GetXML(), HasSubstr(L"Download"));
    event.InitVariableEvent(L"Speed", L"1", L"2 \x03");
    EXPECT_THAT(event.GetXML(), HasSubstr(L"Speed"));
    EXPECT_THAT(event.GetXML(), Not(HasSubstr(L"Download")));
    event.Create(5);
    EXPECT_THROW(event.GetXML(), CBaseException);
}
