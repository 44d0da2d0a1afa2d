/*
 * Sends three sample documents through the filters and checks the results against the schemas of
 * both FDT versions. The samples hold parts that the later schemas allow and the earlier ones
 * refuse. The first test asks whether the output is valid for FDT 1.2. The second asks whether
 * what can be said there is still in it, since a filter that deleted too much could pass the
 * first.
 */
#include "dtm/documents/XMLTagFilter.h"

#include "dtm/documents/SchemaTest.h"

namespace {

using testing::HasSubstr;
using testing::Not;

// Everything that a device type can have.
const std::wstring deviceType =
    LR"(
<fdt:DtmDeviceType dtmDevTypeID='D' dtmDevTypeIDVersion='1' deviceTypeId='1' deviceTypeInformationPath='p'
    classificationId='drive'>
  <fdt:VersionInformation name='Type'/>
  <fdt:BusCategories><fdt:BusCategory busCategory='ID'><fdt:CommunicationTypeEntry communicationType='required'/>
    <fdt:PhysicalLayer name='L'/></fdt:BusCategory></fdt:BusCategories>
  <fdt:DeviceIcon deviceGraphicState='device' path='a'/><fdt:DeviceIcon path='b'/>
  <fdt:DtmDocuments><fdt:DtmDocument label='l' documentClassification='help'><fdt:DocumentFile file='f'/>
    </fdt:DtmDocument></fdt:DtmDocuments>
  <fdt:DeviceBitmap deviceGraphicState='oem' path='c'/>
  <fdt:ClassificationIds><fdt:ClassificationId classificationId='valve'/></fdt:ClassificationIds>
  <fdt:DataSetFormats><fdt:Current dataSetID='1'/></fdt:DataSetFormats>
  <fdt:DeviceTypeVariants><fdt:DeviceTypeVariant name='v'/></fdt:DeviceTypeVariants>
</fdt:DtmDeviceType>)";

// The device type stands here twice, so that the loop over the types has more than one to fit. Its
// definition must stay above, because globals of one file are initialized in the order of their
// definitions.
const std::wstring informationDocument =
    LR"(
<FDT xmlns='x-schema:DTMInformationSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml'><DtmInfo>
  <FDTVersion major='1' minor='2' release='1' build='0'/><fdt:VersionInformation name='DTM'/>
  <DtmSchemaPaths><DtmSchemaPath fdt:busCategory='ID' fdt:path='p'/></DtmSchemaPaths>
  <DtmDeviceTypes>)" +
    deviceType + deviceType + LR"(</DtmDeviceTypes></DtmInfo></FDT>)";

// Two BusInformation elements, the first with two kinds of address, make the filter choose what to
// keep. The ranges hold number data, so the step for string and time data finds nothing here.
const std::wstring parameterDocument =
    LR"(
<FDT xmlns='x-schema:DTMParameterSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml'
    fdt:storageState='persistent' fdt:dataSetState='default' fdt:modifiedInDevice='1'>)" +
    deviceType +
    LR"(
  <DtmDevice fdt:tag='T'>
    <fdt:ChannelReferences><fdt:ChannelReference idref='c'><fdt:ChannelInformation><fdt:ChannelModes>
      <fdt:ChannelMode channelMode='communication'/></fdt:ChannelModes></fdt:ChannelInformation>
      </fdt:ChannelReference></fdt:ChannelReferences>
    <BusInformation fdt:busCategory='ID'><fdt:BusRedundancy/><SlaveAddress slaveAddress='3'/>
      <MasterSlaveBus busAddress='4' busMasterConfigurationPart='00'/></BusInformation>
    <BusInformation><UserDefinedBus/></BusInformation>
    <ExportedVariables><fdt:DtmVariables name='v'><fdt:DtmVariable name='n'>
      <fdt:Value><fdt:Variant dataType='int'><fdt:NumberData number='1'/></fdt:Variant></fdt:Value>
      <fdt:Ranges><fdt:Range><fdt:LowerRange><fdt:NumberData number='0'/></fdt:LowerRange>
        <fdt:UpperRange><fdt:NumberData number='9'/></fdt:UpperRange>
        <fdt:LowerRawValue><fdt:NumberData number='0'/></fdt:LowerRawValue>
        <fdt:UpperRawValue><fdt:NumberData number='9'/></fdt:UpperRawValue></fdt:Range></fdt:Ranges>
      <fdt:SemanticInformation name='s'/></fdt:DtmVariable></fdt:DtmVariables></ExportedVariables>
  </DtmDevice></FDT>)";

// Covers the nested case of FitApplications: a list within a list, and a function in the inner
// one. The last function has one id that must go and one that may stay.
const std::wstring functionsDocument =
    LR"(
<FDT xmlns='x-schema:DTMFunctionsSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml'
    xmlns:appId='x-schema:FDTApplicationIdSchema.xml' defaultFunctionId='1'>
  <StandardFunctions moduleId='1'><appId:ApplicationId applicationId='fdtIdentify'/>
    <StandardFunctions><appId:ApplicationId applicationId='fdtCalibration'/>
      <StandardFunction functionId='1' printableStandardFunction='1' resizableStandardFunction='0'>
        <appId:ApplicationId applicationId='fdtMainOperation'/></StandardFunction></StandardFunctions>
  </StandardFunctions>
  <Functions label='l' moduleId='1'><Function label='f' functionId='2'><appId:FDTApplicationIds>
    <appId:ApplicationId applicationId='fdtNetworkManagement'/><appId:ApplicationId applicationId='fdtObserve'/>
    </appId:FDTApplicationIds></Function></Functions></FDT>)";

class XMLTagFilterTest : public SchemaTest {};

}  // namespace

TEST_F(XMLTagFilterTest, FitsFullDocumentsToTheEarlierSchemas) {
    // The pointers name methods of the base class, yet calls through them are virtual: on
    // `earlier` they run the overrides, on `later` the empty methods.
    const struct {
        std::wstring document;
        void (CXMLTagFilter::*filter)(std::wstring&);
    } cases[] = {
        {informationDocument, &CXMLTagFilter::InformationDocument},
        {parameterDocument, &CXMLTagFilter::ParameterDocument},
        {functionsDocument, &CXMLTagFilter::FunctionsDocument},
    };
    CXMLTagFilter_1_2 earlier(&status);
    CXMLTagFilter later;
    for (const auto& [document, filter] : cases) {
        std::wstring text = document;
        (later.*filter)(text);
        EXPECT_EQ(text, document);
        // Chosen anew in each round, because the round before has ended with the schemas of FDT
        // 1.2.
        Use(L"fdt1.2.1");
        EXPECT_EQ(GetFault(document), L"");
        Use(L"fdt1.2");
        // Without this check, the last one could pass for a filter that does nothing.
        EXPECT_NE(GetFault(document), L"");
        (earlier.*filter)(text);
        EXPECT_EQ(GetFault(text), L"") << text;
    }
}

TEST_F(XMLTagFilterTest, KeepsWhatTheEarlierVersionCanSay) {
    CXMLTagFilter_1_2 filter(&status);
    std::wstring functions = functionsDocument;
    filter.FunctionsDocument(functions);
    // The samples use single quotes and the serialized tree double ones, so a match comes from
    // text that the filter has written.
    for (const wchar_t* kept :
         {L"<Functions label=\"fdtIdentify\"", L"<Functions label=\"fdtCalibration\"",
          L"label=\"fdtMainOperation\"", L"printable=\"1\"", L"resizable=\"0\"", L"\"fdtObserve\""}) {
        EXPECT_THAT(functions, HasSubstr(kept));
    }
    std::wstring information = informationDocument;
    filter.InformationDocument(information);
    EXPECT_THAT(information, HasSubstr(L"path=\"b\""));  // the icon for every state
    EXPECT_THAT(information, Not(HasSubstr(L"path=\"a\"")));

    // Without one for every state the first icon takes its place.
    constexpr std::wstring_view general = L"<fdt:DeviceIcon path='b'/>";
    // Erases the icon from both device types. The search text must match the sample's spelling
    // exactly, or nothing is erased and the check below fails.
    std::wstring icons = informationDocument;
    while (icons.find(general) != std::wstring::npos) icons.erase(icons.find(general), general.size());
    filter.InformationDocument(icons);
    // The match also shows that deviceGraphicState has gone, as it stood between the name and the
    // path.
    EXPECT_THAT(icons, HasSubstr(L"<fdt:DeviceIcon path=\"a\"/>"));

    // Not well-formed XML: parsing throws while the Editor is constructed, before anything is
    // stored.
    std::wstring broken = L"<FDT";
    filter.ParameterDocument(broken);
    EXPECT_EQ(broken, L"<FDT");
}
