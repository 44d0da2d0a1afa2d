#include "dtm/documents/DTMInformationDocumentImpl.h"

#include "dtm/documents/DeviceType.h"
#include "dtm/documents/SchemaTest.h"
#include "dtm/runtime/BaseException.h"
#include "dtm/runtime/FdtEnumerations.h"
#include "dtm/runtime/LanguageSupport.h"

namespace {

using testing::HasSubstr;

class InformationDocument : public SchemaTest {
protected:
    InformationDocument() {
        GetLanguageSupport().SetText(L"VENDOR", L"Maker");
        document.SetDTMStatus(&status);
        document.LoadTemplate(
            L"<FDT xmlns='x-schema:DTMInformationSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml'>"
            L"<DtmInfo><FDTVersion major='' minor='' release='9' build='9'/>"
            L"<fdt:VersionInformation name='{NAME}' vendor='{VENDOR}' version='{'/><DtmDeviceTypes>"
            L"<fdt:DtmDeviceType dtmDevTypeID='1'/></DtmDeviceTypes></DtmInfo></FDT>");
    }
    ~InformationDocument() override { GetLanguageSupport().Clear(); }

    std::vector<ULONG> GetVersion() {
        std::vector<ULONG> version(4);
        document.GetFdtVersion(version[0], version[1], version[2], version[3]);
        return version;
    }

    CDTMInformationDocumentImpl document;
};

}  // namespace

TEST_F(InformationDocument, TellsTheVersionInTheFramesWay) {
    status.fdtVersion = FdtVersion::Fdt_1_2;
    document.SetFdtVersion(1, 2, 0, 7);
    EXPECT_EQ(GetVersion(), (std::vector<ULONG>{1, 2, 0, 0}));
    status.fdtVersion = FdtVersion::Fdt_1_2_1;
    EXPECT_EQ(GetVersion(), (std::vector<ULONG>{1, 2, 9, 9}));
    document.SetFdtVersion(1, 2, 1, 7);
    EXPECT_EQ(GetVersion(), (std::vector<ULONG>{1, 2, 1, 7}));
}

TEST_F(InformationDocument, FillsItsTemplate) {
    document.AddSchemaPath(L"first", L"a");
    document.AddSchemaPath(L"second", L"b");
    const std::wstring text = document.GetXML();
    EXPECT_THAT(text,
                HasSubstr(L"<fdt:VersionInformation name=\"##NAME\" vendor=\"Maker\" version=\"{\"/>"
                          L"<DtmSchemaPaths><DtmSchemaPath fdt:busCategory=\"second\" fdt:path=\"b\"/>"
                          L"<DtmSchemaPath fdt:busCategory=\"first\" fdt:path=\"a\"/></DtmSchemaPaths>"));
}

TEST_F(InformationDocument, KnowsADeviceTypeByItsIdAndName) {
    const auto contains = [&](const std::wstring& content) {
        CDeviceType type(L"<fdt:DtmDeviceType xmlns:fdt='x-schema:FDTDataTypesSchema.xml' dtmDevTypeID=" +
                             content + L"</fdt:DtmDeviceType>",
                         &status);
        return document.ContainsDeviceType(type);
    };
    EXPECT_TRUE(contains(L"'1'><fdt:VersionInformation name=''/>"));
    EXPECT_FALSE(contains(L"'1'><fdt:VersionInformation name='other'/>"));
    EXPECT_FALSE(contains(L"'2'>"));
}
