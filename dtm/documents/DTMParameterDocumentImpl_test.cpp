#include "dtm/documents/DTMParameterDocumentImpl.h"

#include "dtm/communication/BusInformation.h"
#include "dtm/documents/SchemaTest.h"
#include "dtm/runtime/FdtEnumerations.h"
#include "dtm/runtime/LanguageSupport.h"

namespace {

using testing::HasSubstr;

using ParameterDocumentTest = EachSchemaTest;
INSTANTIATE_TEST_SUITE_P(Schemas, ParameterDocumentTest, fdtVersions);

}  // namespace

TEST_P(ParameterDocumentTest, KeepsTheTextsOfOthers) {
    GetLanguageSupport().SetText(L"KNOWN", L"known text");
    const std::unique_ptr<CBusInformation> bus =
        CreateBusInformation(L"036d1499-387b-11d4-86e1-00e0987270b9");
    CDTMParameterDocumentImpl document;
    EXPECT_THROW(document.SetBusInformation(*bus), _com_error);
    document.LoadTemplate(
        L"<FDT xmlns='x-schema:DTMParameterSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml' "
        L"fdt:storageState='persistent' fdt:dataSetState='default'>"
        L"<fdt:DtmDeviceType subDeviceType='{036D1499-387B-11D4-86E1-00E0987270B9}'>"
        L"<fdt:VersionInformation name='T' vendor='{KNOWN}'/></fdt:DtmDeviceType><DtmDevice fdt:tag='{Pump "
        L"3}'/></FDT>");
    GetLanguageSupport().Clear();
    EXPECT_EQ(document.GetTag(), L"{Pump 3}");
    document.SetTag(L"{Pump 4}");
    document.SetDataSetState(DataSetState::ValidModified);
    const std::wstring text = document.GetXML();
    EXPECT_EQ(GetFault(text), L"");
    EXPECT_THAT(text, HasSubstr(L"{036D1499-387B-11D4-86E1-00E0987270B9}"));
    EXPECT_THAT(text, HasSubstr(L"{Pump 4}"));
    EXPECT_THAT(text, HasSubstr(L"\"known text\""));
    EXPECT_EQ(document.GetDataSetState(), DataSetState::ValidModified);
    EXPECT_FALSE(document.HasExportedVariables());
}
