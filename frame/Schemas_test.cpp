/*
 * Validates XML samples against the schema files of two FDT versions. A Schemas object puts one
 * version's folder into an MSXML schema cache when it is built; its Check parses a document with
 * that cache attached and returns the parser's reason, which is empty for a valid one. Two tables
 * hold an accepted and a refused document per schema, and the first test compares their keys with
 * the file names found, so a new schema needs a new sample. COM has to be initialised before a
 * Schemas object is built, which the fixture sees to.
 */
#include <filesystem>
#include <gtest/gtest.h>
#include <map>
#include <set>

#include "platform/com/Apartment.h"
#include "platform/system/Path.h"
#include "platform/system/Text.h"
#include "platform/xml/Dom.h"

// The schema files of both FDT versions: all can be added, and each takes the documents of its kind.

namespace {

// These are the names of folders under frame/schemas and go into the path as they stand. The
// version that the schemas themselves report is written differently: 1.2 and 1.21.
constexpr const char* fdt12 = "fdt1.2";
constexpr const char* fdt121 = "fdt1.2.1";

class Schemas {
public:
    // The directory iterator throws when the folder does not exist, so a wrong version or source
    // path fails the test instead of leaving an empty cache.
    explicit Schemas(const char* version) {
        if (FAILED(cache_.CreateInstance(CLSID_XMLSchemaCache30)))
            throw std::runtime_error("no schema cache");
        const auto folder = std::filesystem::path(SOURCE_FOLDER) / "frame/schemas" / version;
        // Subfolders are searched too, but a schema is known by its file name alone, so names have
        // to be unique in the whole tree of a version. The order of the files is unspecified; a
        // schema may come before one that it refers to.
        for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
            if (entry.is_directory()) continue;
            const std::string name = entry.path().filename().string();
            // The namespace is made from the file name: DTMStateSchema.xml becomes
            // x-schema:DTMStateSchema.xml. Documents name the same URI in their xmlns, and by it
            // the parser finds the schema in the cache.
            cache_->add(("x-schema:" + name).c_str(), FromNativePath(entry.path()).c_str());
            // Cuts the ten characters of the suffix by count, without looking at them: the 18
            // characters of DTMStateSchema.xml leave DTMState. Files in the folder have to end in
            // Schema.xml to fit the keys of the tables.
            files_.insert(name.substr(0, name.size() - std::string("Schema.xml").size()));
        }
    }

    const std::set<std::string>& Files() const { return files_; }

    // The document, empty when it is refused.
    IXMLDOMDocument2Ptr Load(const std::string& document) const {
        IXMLDOMDocument2Ptr dom;
        dom.CreateInstance(CLSID_DOMDocument30);
        // The cache has to be attached before loadXML, as validation takes place while the text is
        // parsed; attached later it would not change the result.
        dom->Putschemas(_variant_t(static_cast<IDispatch*>(cache_)));
        // The return value is not needed: a refused text leaves its reason in the parse error,
        // where Check reads it.
        dom->loadXML(FromUtf8(document));
        return dom;
    }
    // Why the document is refused; empty when it is valid.
    std::string Check(const std::string& document) const {
        return ToUtf8(Load(document)->GetparseError()->Getreason().view());
    }

private:
    IXMLDOMSchemaCollectionPtr cache_;
    std::set<std::string> files_;
};

// An FDT document of a schema; "fdt:" stands for the data types.
std::string Fdt(const std::string& schema, const std::string& content, const std::string& attributes = "") {
    // The schema's namespace is the default one, so unprefixed elements in the content belong to
    // it. BusCategories without a prefix is thus refused in a DTMProtocols document, while
    // fdt:BusCategories is found among the data types. The attributes land in the root's start
    // tag, so callers can declare further prefixes there.
    return "<FDT xmlns='x-schema:" + schema + "Schema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml' " +
           attributes + ">" + content + "</FDT>";
}

// These strings are built at start-up in the order of their definition: deviceType takes version,
// and the sample tables take both, so they have to stay above their users. Their fdt prefix is
// bound by the root element that Fdt writes.
const std::string version = "<fdt:VersionInformation name='n' vendor='' version='' date=''/>";
// The character reference puts a real line feed into the attribute's value; a literal line break
// there would be normalised to a space by the parser.
const std::string deviceType =
    "<fdt:DtmDeviceType manufacturerId='26' deviceTypeInformation='#Profibus_DP&#10;'>" + version +
    "<fdt:BusCategories><fdt:BusCategory busCategory='036D1499-387B-11D4-86E1-00E0987270B9' "
    "busCategoryName='DP/V1'>"
    "<fdt:CommunicationTypeEntry communicationType='required'/></fdt:BusCategory></fdt:BusCategories>"
    "<fdt:DeviceIcon path='a.ico'/></fdt:DtmDeviceType>";

// Both arguments are pasted in unchecked: busAddress may be out of range on purpose, as 256 is in
// the refused sample, and the attributes join the two that the root element has here already.
std::string Parameters(const std::string& attributes, const std::string& busAddress) {
    return Fdt(
        "DTMParameter",
        deviceType + "<DtmDevice fdt:tag='Pump 3'><BusInformation><MasterSlaveBus busAddress='" + busAddress +
            "' busMasterConfigurationPart='00FF' fdt:readAccess='1'/></BusInformation>"
            "<InternalTopology><InternalChannel><Module moduleId='2' slot='1' configurationData='0x51'>"
            "<fdt:VersionInformation name='m'/><fdt:ChannelReferences><fdt:ChannelReference idref='c'/>"
            "</fdt:ChannelReferences></Module></InternalChannel></InternalTopology>"
            "<ExportedVariables><fdt:DtmVariables name='v'/></ExportedVariables></DtmDevice>",
        "fdt:storageState='persistent' fdt:dataSetState='default' " + attributes);
}

struct Sample {
    std::string valid;
    // Well-formed XML that breaks a rule of the schema, so the reason comes from validation and
    // not from the syntax.
    std::string refused;
};

// Keyed by file name without Schema.xml. Several pairs mark a limit that the schema draws: a
// busAddress of 126 passes and 256 does not, an index passes with 255 and fails with 256, and
// operationPhase takes runtime but not night. Others lack a required part, such as the systemTag
// of DtmSystemTag. Empty values count as well: title may be empty in DTMDocumentation, but
// applicationId may not.
const std::map<std::string, Sample> samplesOfBoth = {
    {"DTMAuditTrail",
     {Fdt("DTMAuditTrail",
          "<AuditTrailEvent><AuditTrailVariableEvent fdt:name='n'><ChangedFrom><AuditTrailVariable "
          "fdt:display=''/>"
          "</ChangedFrom><ChangedTo><AuditTrailVariable "
          "fdt:display='1'/></ChangedTo></AuditTrailVariableEvent>"
          "</AuditTrailEvent>"),
      Fdt("DTMAuditTrail",
          "<AuditTrailEvent><AuditTrailDeviceStatusEvent fdt:statusFlag=''/></AuditTrailEvent>")}},
    {"DTMChildNodes",
     {Fdt("DTMChildNodes", "<DtmSystemTag systemTag='1'/>"), Fdt("DTMChildNodes", "<DtmSystemTag/>")}},
    {"DTMDocumentation",
     {Fdt("DTMDocumentation",
          version +
              "<DocumentVariables fdt:name=''><DocumentVariables fdt:name='inner'/>"
              "<DocumentVariable fdt:name='v' "
              "fdt:display='1'><fdt:Unit><fdt:EnumeratorVariable><fdt:Variable>"
              "<fdt:EnumeratorEntry index='1' name='bar'/></fdt:Variable></fdt:EnumeratorVariable></fdt:Unit>"
              "<fdt:Ranges><fdt:Range><fdt:LowerRange><fdt:NumberData number=''/></fdt:LowerRange>"
              "<fdt:UpperRange><fdt:NumberData number='9.5'/></fdt:UpperRange></fdt:Range></fdt:Ranges>"
              "</DocumentVariable></DocumentVariables>",
          "title=''"),
      Fdt("DTMDocumentation", version + "<DocumentVariables fdt:name=''/>")}},
    {"DTMFunctionCall",
     {Fdt("DTMFunctionCall", "<FDTFunctionCall func:functionId='3' ops:operationPhase='notSupported'/>",
          "xmlns:func='x-schema:DTMFunctionsSchema.xml' xmlns:ops='x-schema:FDTOperationPhaseSchema.xml'"),
      Fdt("DTMFunctionCall", "<FDTFunctionCall functionId='3'/>")}},
    {"DTMFunctions",
     {Fdt("DTMFunctions",
          "<Functions label='---' fdt:name='' help=''>"
          "<StandardFunction fdt:name='2' help='' printableStandardFunction='1' functionId='2'>"
          "<Status toggle='0' checked='0' hidden='0' enabled='1' separator='0'/>"
          "<appId:ApplicationId applicationId='fdtObserve'/></StandardFunction>"
          "<Function fdt:name='9' help='' printable='0' label='' hasGUI='1' resizable='1' "
          "functionId='9'><Status/></Function>"
          "</Functions>",
          "xmlns:appId='x-schema:FDTApplicationIdSchema.xml'"),
      Fdt("DTMFunctions",
          "<Functions label=''><Function label='' functionId='9' printable=''/></Functions>")}},
    {"DTMInformation",
     {Fdt("DTMInformation", "<DtmInfo><FDTVersion major='1' minor='2'/>" + version + "<DtmDeviceTypes>" +
                                deviceType + "</DtmDeviceTypes></DtmInfo>"),
      Fdt("DTMInformation", "<DtmInfo>" + version + "<DtmDeviceTypes/></DtmInfo>")}},
    {"DTMParameter", {Parameters("", "126"), Parameters("", "256")}},
    {"DTMProtocols",
     {Fdt("DTMProtocols", "<fdt:BusCategories><fdt:BusCategory busCategory='x'/></fdt:BusCategories>"),
      Fdt("DTMProtocols", "<BusCategories/>")}},
    {"DTMTopologyScan",
     {"<TopologyScan xmlns='x-schema:DTMTopologyScanSchema.xml' "
      "xmlns:dtmInfo='x-schema:DTMInformationSchema.xml' >\t\t"
      "</TopologyScan>",
      Fdt("DTMTopologyScan", "")}},
    {"FDTApplicationId",
     {"<ApplicationId xmlns='x-schema:FDTApplicationIdSchema.xml' applicationId='fdtForce'/>",
      "<ApplicationId xmlns='x-schema:FDTApplicationIdSchema.xml' applicationId=''/>"}},
    {"FDTBasicChannelParameter",
     {Fdt("FDTBasicChannelParameter",
          "<FDTChannelType><fdt:VersionInformation name='' /></FDTChannelType>"
          "<FDTBasicChannel fdt:tag='CHANNEL_TAG' fdt:id='CHANNEL_ID' />"),
      Fdt("FDTBasicChannelParameter", "<FDTBasicChannel fdt:tag='CHANNEL_TAG' fdt:id='CHANNEL_ID' />")}},
    {"FDTDataTypes",
     {"<FDT xmlns:f='x-schema:FDTDataTypesSchema.xml'><f:CommunicationError communicationError='abort' "
      "tag=''/></FDT>",
      "<FDT xmlns:f='x-schema:FDTDataTypesSchema.xml'><f:CommunicationError communicationError='' "
      "tag=''/></FDT>"}},
    {"FDTFailSafeData", {Fdt("FDTFailSafeData", ""), Fdt("FDTFailSafeData", "<any/>")}},
    {"FDTOperationPhase",
     {Fdt("FDTOperationPhase", "<FDTOperationPhase operationPhase='runtime'/>"),
      Fdt("FDTOperationPhase", "<FDTOperationPhase operationPhase='night'/>")}},
    {"FDTProfibusChannelParameter",
     {Fdt("FDTProfibusChannelParameter",
          "<FDTChannelType>" + version +
              "</FDTChannelType><FDTChannel fdt:tag='' fdt:id='c' protectedByChannelAssignment='0' "
              "number='0' "
              "fdt:dataType='unsigned' fdt:signalType='output' frameApplicationTag=''>"
              "<DpAddress bitPosition='0' bitLength='16'/><DpV1Address api='0' slotNumber='1' "
              "index='20'/></FDTChannel>"),
      Fdt("FDTProfibusChannelParameter",
          "<FDTChannelType>" + version +
              "</FDTChannelType><FDTChannel fdt:tag='' fdt:id='c' protectedByChannelAssignment='' number='0' "
              "fdt:dataType='unsigned' fdt:signalType='output' frameApplicationTag=''>"
              "<DpAddress bitPosition='0' bitLength='16'/><DpV1Address api='0' slotNumber='1' "
              "index='20'/></FDTChannel>")}},
    {"FDTProfibusDPV1Communication",
     {Fdt("FDTProfibusDPV1Communication",
          "<ReadResponse slot='1' index='255' communicationReference='r' errorCode='0000'>"
          "<fdt:CommunicationData byteArray='0aFF'/></ReadResponse>"
          "<fdt:CommunicationError communicationError='timeout' tag='t' errorCode='3' descriptor='d'/>"),
      Fdt("FDTProfibusDPV1Communication", "<ReadRequest slot='1' index='256' communicationReference='r'/>")}},
    {"FDTUserInformation",
     {Fdt("FDTUserInformation",
          "<FDTUserInformation userLevel='operator' administrator='0' oemService='1'/>"),
      Fdt("FDTUserInformation", "<FDTUserInformation userLevel='king'/>")}},
    {"FDTUserMessage",
     {Fdt("FDTUserMessage",
          "<FDTUserMessage messageType='messageStop' messageButtons='buttonsOk' messageDefault='' "
          "title='' ><TextLine fdt:string=''/></FDTUserMessage>"),
      Fdt("FDTUserMessage",
          "<FDTUserMessage messageType='' messageButtons='buttonsOk' messageDefault='buttonOk' "
          "title='' ><TextLine fdt:string=''/></FDTUserMessage>")}},
};

// Schemas that the later folder has in addition to those above. The refused samples leave
// something out: the DeviceList around a Device, the PreviousState of a transition, or one digit
// of an identNumber, where 1234 passes and 123 fails.
const std::map<std::string, Sample> samplesOfFdt121 = {
    {"DTMDeviceIdent",
     {Fdt("DTMDeviceIdent", "<DevId:IdTypeID profibusident:identNumber='0701'/>",
          "xmlns:DevId='x-schema:DTMDeviceIdentSchema.xml' "
          "xmlns:profibusident='x-schema:FDTProfibusIdentSchema.xml'"),
      Fdt("DTMDeviceIdent", "<IdTypeID identNumber='0701'/>")}},
    {"DTMDeviceList",
     {Fdt("DTMDeviceList", "<DeviceList><Device fdt:systemTag='1' slaveAddress='5'/></DeviceList>"),
      Fdt("DTMDeviceList", "<Device fdt:systemTag='1' slaveAddress='5'/>")}},
    {"DTMState",
     {Fdt("DTMState",
          "<DtmStateTransition><PreviousState fdt:dtmStateMachine=''/><CurrentState "
          "fdt:dtmStateMachine='online'/><fdt:CommunicationError communicationError='abort' tag=''/>"
          "</DtmStateTransition>"),
      Fdt("DTMState",
          "<DtmStateTransition><CurrentState fdt:dtmStateMachine='online'/></DtmStateTransition>")}},
    {"FDTConnectResponse",
     {Fdt("FDTConnectResponse",
          "<ParentVersion><i:FDTVersion major='0' minor='0' release='0' build='0'/></ParentVersion>",
          "xmlns:i='x-schema:DTMInformationSchema.xml'"),
      Fdt("FDTConnectResponse", "<ParentVersion/>")}},
    {"FDTProfibusIdent",
     {"<any xmlns:p='x-schema:FDTProfibusIdentSchema.xml' p:identNumber='1234'/>",
      "<any xmlns:p='x-schema:FDTProfibusIdentSchema.xml' p:identNumber='123'/>"}},
};

class SchemasTest : public testing::Test {
protected:
    SchemasTest() { CoInitialize(nullptr); }
    // Runs after the local objects of the test body are gone, so their COM pointers have been
    // released by then. A Schemas object held as a member of this fixture would be released too
    // late.
    ~SchemasTest() override { CoUninitialize(); }
};

// Goes on after a failure and prints the document with it, as the parser's reason alone does not
// tell which sample it is about.
void CheckSamples(const Schemas& schemas, const std::map<std::string, Sample>& samples) {
    for (const auto& [name, sample] : samples) {
        EXPECT_EQ(schemas.Check(sample.valid), "") << sample.valid;
        EXPECT_NE(schemas.Check(sample.refused), "") << sample.refused;
    }
}

TEST_F(SchemasTest, TakeTheDocumentsOfTheirKind) {
    std::set<std::string> names;
    for (const auto& [name, sample] : samplesOfBoth) names.insert(name);
    const Schemas schemas12(fdt12);
    // Comparing whole sets fails in both directions: for a file without a sample and for a sample
    // without a file.
    EXPECT_EQ(schemas12.Files(), names) << "each schema needs a sample";
    CheckSamples(schemas12, samplesOfBoth);

    // The names are added to those of the earlier version, so the later folder has to keep the old
    // schemas beside its own.
    for (const auto& [name, sample] : samplesOfFdt121) names.insert(name);
    const Schemas schemas121(fdt121);
    EXPECT_EQ(schemas121.Files(), names) << "each schema needs a sample";
    CheckSamples(schemas121, samplesOfBoth);
    CheckSamples(schemas121, samplesOfFdt121);
}

TEST_F(SchemasTest, OnlyTheLaterVersionTakesItsAdditions) {
    // The additions are modifiedInDevice, defaultFunctionId, release and build together with
    // DtmSchemaPaths, the systemTag of a ConnectRequest, the application fdtIdentify, and a device
    // type with classification, documents, data set formats and variants. A document that both
    // versions took would not tell the two folders apart.
    const std::string documents[] = {
        Parameters("fdt:modifiedInDevice='0'", "1"),
        Fdt("DTMFunctions", "<Functions label=''/>", "defaultFunctionId='2'"),
        Fdt("DTMInformation",
            "<DtmInfo><FDTVersion major='1' minor='2' release='1' build='0'/>" + version +
                "<DtmSchemaPaths><DtmSchemaPath fdt:busCategory='' fdt:path=''/></DtmSchemaPaths>"
                "<DtmDeviceTypes/></DtmInfo>"),
        Fdt("FDTProfibusDPV1Communication", "<ConnectRequest api='0' busAddress='0' fdt:systemTag='tag'/>"),
        "<ApplicationId xmlns='x-schema:FDTApplicationIdSchema.xml' applicationId='fdtIdentify'/>",
        "<DtmDeviceType xmlns='x-schema:FDTDataTypesSchema.xml' dtmDevTypeID='d' dtmDevTypeIDVersion='1' "
        "deviceTypeInformationPath='p' classificationId='motor'><VersionInformation "
        "name=''/><BusCategories><BusCategory "
        "busCategory=''><PhysicalLayer name='RS485'/></BusCategory></BusCategories><DeviceIcon "
        "deviceGraphicState='oem' path=''/><DeviceIcon path=''/><DtmDocuments><DtmDocument label='' "
        "documentClassification='help'><DocumentExe file='' "
        "parameters=''/></DtmDocument></DtmDocuments><DeviceBitmap "
        "deviceGraphicState='device' path=''/><ClassificationIds><ClassificationId "
        "classificationId='valve'/></ClassificationIds><DataSetFormats><Current dataSetID='1'/><Supported "
        "dataSetID='2' levelOfSupport='full' "
        "description=''/></DataSetFormats><DeviceTypeVariants><DeviceTypeVariant "
        "name=''/></DeviceTypeVariants></DtmDeviceType>",
    };
    const Schemas schemas12(fdt12);
    const Schemas schemas121(fdt121);
    for (const std::string& document : documents) {
        EXPECT_NE(schemas12.Check(document), "") << document;
        EXPECT_EQ(schemas121.Check(document), "") << document;
    }
}

// The request does not carry a schemaVersion itself. The value comes from the default that the
// schema declares, which the parser adds to the root element while it validates.
TEST_F(SchemasTest, TellTheirVersionInCommunicationDocuments) {
    const std::string request =
        Fdt("FDTProfibusDPV1Communication", "<ConnectRequest api='0' busAddress='0'/>");
    // The temporary Schemas lives until the end of the full expression, so its cache is still
    // there while the document is loaded and asked.
    EXPECT_EQ(_bstr_t(Schemas(fdt12).Load(request)->GetdocumentElement()->getAttribute(L"schemaVersion")),
              L"1.2");
    EXPECT_EQ(_bstr_t(Schemas(fdt121).Load(request)->GetdocumentElement()->getAttribute(L"schemaVersion")),
              L"1.21");
}

}  // namespace
