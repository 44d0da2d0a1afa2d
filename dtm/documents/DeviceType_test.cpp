/*
 * Tests CDeviceType through the XML that it reads and writes. The tests fill a nearly empty device
 * type with the Add and Set calls and read it back through its getters, through a second object
 * loaded from its text, or through a DTM information document that takes it in. The type works
 * with the fixture's status, so a test can change the FDT version there and the same object
 * follows.
 */
#include "dtm/documents/DeviceType.h"

#include <filesystem>
#include <fstream>
#include <thread>

#include "dtm/documents/DTMInformationDocumentImpl.h"
#include "dtm/documents/SchemaTest.h"
#include "dtm/runtime/BaseException.h"
#include "dtm/runtime/ComApartment.h"
#include "dtm/runtime/FdtEnumerations.h"
#include "platform/system/Clock.h"
#include "platform/system/Path.h"

namespace {

using testing::HasSubstr;
using testing::Not;

constexpr wchar_t emptyType[] =
    L"<fdt:DtmDeviceType xmlns:fdt='x-schema:FDTDataTypesSchema.xml'><fdt:VersionInformation name=''/>"
    L"</fdt:DtmDeviceType>";
// The version numbers and the list of device types are empty here. The first test fills them
// before it validates the text; the thread test does not validate and leaves the version empty.
constexpr wchar_t informationTemplate[] =
    L"<FDT xmlns='x-schema:DTMInformationSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml'><DtmInfo>"
    L"<FDTVersion major='' minor=''/><fdt:VersionInformation name='DTM'/><DtmDeviceTypes/></DtmInfo></FDT>";

class DeviceTypeTest : public SchemaTest {
protected:
    // Built after the COM apartment and the status of the base class and destroyed before them, so
    // both outlive it.
    CDeviceType type{emptyType, &status};
};

}  // namespace

TEST_F(DeviceTypeTest, KeepsItsPartsInOrderWhateverComesFirst) {
    // Whatever the order of these calls, GetFault below must find the elements in the sequence
    // that the schema asks for.
    type.AddCurrentDataSetFormat(L"{1}", L"now");
    type.AddSupportedDataSetFormat(L"{2}", LevelOfSupport::Partial, L"before");
    type.AddDeviceBitmap(DeviceGraphicState::Diagnosis, L"b.bmp");
    type.AddDtmDocument(DocumentClassification::Help, 1033, CDeviceType::Executable, L"Help", L"h.exe",
                        L"-x");
    // Same classification as the call before, but another language: the lookup of 1033 below must
    // still find h.exe and not h.pdf.
    type.AddDtmDocument(DocumentClassification::Help, 1031, CDeviceType::File, L"Hilfe", L"h.pdf", L"");
    type.AddDeviceIcon(CDeviceType::anyGraphicState, L"a.ico");
    type.AddDeviceIcon(DeviceGraphicState::Device, L"d.ico");
    type.AddBusCategory(L"ID", L"Bus", 2);
    type.SetVersionInfo(L"Type", L"V", L"1", L"2026-01-31");

    CDTMInformationDocumentImpl document;
    document.SetDTMStatus(&status);
    document.LoadTemplate(informationTemplate);
    document.SetFdtVersion(1, 2, 1, 0);
    document.AddSchemaPath(L"ID", L"C:/schemas");
    document.AddDeviceType(&type);
    EXPECT_EQ(GetFault(document.GetXML()), L"");

    CDeviceType found;
    // With one type in the document only index 0 exists; the numbers on both sides of it return
    // false.
    EXPECT_FALSE(document.GetDeviceType(-1, found));
    EXPECT_FALSE(document.GetDeviceType(1, found));
    ASSERT_TRUE(document.GetDeviceType(0, found));
    EXPECT_TRUE(found.IsEqual(type));
    EXPECT_TRUE(document.ContainsDeviceType(type));
    EXPECT_EQ(found.GetDeviceIcon(DeviceGraphicState::Device), L"d.ico");
    EXPECT_EQ(found.GetDeviceBitmap(DeviceGraphicState::Diagnosis), L"b.bmp");
    EXPECT_EQ(found.GetCurrentDataSetFormat(), L"{1}");

    LONG kind = 0;
    std::wstring label, target, parameters;
    ASSERT_TRUE(found.GetDtmDocument(DocumentClassification::Help, 1033, kind, label, target, parameters));
    EXPECT_EQ(kind, CDeviceType::Executable);
    EXPECT_EQ(target + parameters, L"h.exe-x");
    EXPECT_FALSE(
        found.GetDtmDocument(DocumentClassification::Miscellaneous, 0, kind, label, target, parameters));
    EXPECT_EQ(found.GetVerInfo_Date(false), L"2026-01-31");
    // The fields of SYSTEMTIME are year, month, weekday and day, so the 31 stands fourth; the
    // weekday 0 is ignored when a date is formatted.
    EXPECT_EQ(found.GetVerInfo_Date(true), GetDateFormatW({2026, 1, 0, 31, 0, 0, 0, 0}));

    // Out of the larger document it is stored as it is stored again.
    const std::wstring stored = found.WriteToXML();
    CDeviceType loaded;
    loaded.LoadFromXML(stored);
    EXPECT_EQ(loaded.WriteToXML(), stored);
    // These arguments are refused with an exception, and the refused call must leave neither a set
    // modified flag nor a half-written element behind.
    EXPECT_ANY_THROW(loaded.AddDtmDocument(0, 0, 5, L"", L"", L""));
    EXPECT_FALSE(loaded.IsModified());
    EXPECT_EQ(loaded.WriteToXML(), stored);
}

TEST_F(DeviceTypeTest, FindsTheIconOfAState) {
    const auto icons = [&] {
        std::wstring found;
        // Joins the answers for the four states with bars, anyGraphicState last, so that one
        // comparison covers them all.
        for (LONG state = DeviceGraphicState::Device; state <= CDeviceType::anyGraphicState; ++state) {
            found += type.GetDeviceIcon(state) + L"|";
        }
        return found;
    };
    type.AddDeviceIcon(CDeviceType::anyGraphicState, L"old");
    // A second icon for the same state replaces the first.
    type.AddDeviceIcon(CDeviceType::anyGraphicState, L"any");
    EXPECT_EQ(icons(), L"any|any|any|any|");
    type.AddDeviceIcon(DeviceGraphicState::Device, L"device");
    // The general icon stands in for other states only while none has an icon of its own. Once
    // Device has one, the two states after it get an empty text.
    EXPECT_EQ(icons(), L"device|||any|");
    type.LoadFromXML(emptyType);
    type.AddDeviceIcon(DeviceGraphicState::Diagnosis, L"diagnosis");
    // Loading dropped the earlier icons, and a specific icon is not returned for anyGraphicState.
    EXPECT_EQ(icons(), L"|diagnosis|||");
}

TEST_F(DeviceTypeTest, TakesItsDescriptionFromAFile) {
    // Western code pages lack this Cyrillic letter, so there the path works only if it stays in
    // wide characters throughout.
    const std::filesystem::path file = std::filesystem::current_path() / "\u0411_description.gsd";
    const std::wstring path = FromNativePath(file);
    type.ClearModified();
    // The file is written further down. A description that cannot be read leaves the type
    // unmodified and does not throw.
    type.SetDeviceTypeInformationFromFile(path);
    EXPECT_FALSE(type.IsModified());

    // The temporary stream closes at the end of this statement, so the bytes are in the file
    // before it is read. Binary mode keeps CR LF as it is. In Windows-1252 the bytes 0xC4 and 0x80
    // are the A umlaut and the euro sign; as UTF-8 they would be malformed.
    std::ofstream(file, std::ios::binary) << "#Profibus_DP\r\n; \xc4 \x80";
    for (const LONG version : {FdtVersion::Fdt_1_2, FdtVersion::Fdt_1_2_1}) {
        status.fdtVersion = version;
        type.SetDeviceTypeInformationFromFile(path);
        EXPECT_EQ(type.GetDeviceTypeInformation(), L"#Profibus_DP\r\n; \u00c4 \u20ac");
        // The text is taken over under both versions, the path only under FDT 1.2.1.
        EXPECT_EQ(type.GetDeviceTypeInformationPath(), version == FdtVersion::Fdt_1_2 ? L"" : path);
    }
    std::filesystem::remove(file);
}

TEST_F(DeviceTypeTest, KeepsADescriptionOfManyLines) {
    // Holds what a trip through XML easily alters: a parser normalises raw CR LF pairs, and
    // quotes, & and < need escaping.
    const std::wstring description = L"; \u00c4ntrieb\r\n#Profibus_DP\r\nModel = \"A & <B>\"\t; x\r\n\r\n";
    type.SetDeviceTypeInformationFromString(description);
    CDeviceType copy(type.WriteToXML(), &status);
    EXPECT_EQ(copy.GetDeviceTypeInformation(), description);
    EXPECT_TRUE(copy.IsEqual(type));
    copy.SetDeviceTypeId(7);
    EXPECT_FALSE(copy.IsEqual(type));
}

// The worker publishes the device type while the frame asks for its parameters.
TEST_F(DeviceTypeTest, SeveralThreadsUseItsCopiesAtOnce) {
    type.SetDeviceTypeInformationFromString(std::wstring(30000, L'x'));
    const std::wstring text = type.WriteToXML();
    // The copy is made on this thread before the worker starts; type and text are shared by
    // reference.
    std::thread publishing([&, copy = type]() mutable {
        // COM has to be initialised in each thread that uses it; the fixture's apartment covers
        // only the main thread.
        const ComApartment apartment;
        for (int i = 0; i < 100; ++i) {
            EXPECT_EQ(copy.WriteToXML(), text);
            EXPECT_TRUE(copy.IsEqual(type));
        }
    });
    for (int i = 0; i < 100; ++i) {
        CDTMInformationDocumentImpl document;
        document.LoadTemplate(informationTemplate);
        document.AddDeviceType(&type);
        EXPECT_TRUE(document.ContainsDeviceType(type));
    }
    // The worker refers to locals and to the fixture, so it has to end before they go. Destroying
    // a thread that was not joined would end the process.
    publishing.join();
}

TEST_F(DeviceTypeTest, TellsItsProtocols) {
    EXPECT_THROW(type.ExtractRequiredProtocols(), CBaseException);
    type.AddBusCategory(L"SUPPORTED", L"", 0);
    type.AddBusCategory(L"REQUIRED", L"", 1);
    // Neither 0 nor 1: such a category counts as required, not as supported.
    type.AddBusCategory(L"SILENT", L"", 9);
    // Protocols are compared without regard to case.
    EXPECT_TRUE(type.HasProtocol(L"silent"));
    EXPECT_FALSE(type.HasProtocol(L"other"));
    const std::wstring required = type.ExtractRequiredProtocols();
    EXPECT_EQ(GetFault(required), L"");
    EXPECT_THAT(required, HasSubstr(L"REQUIRED"));
    EXPECT_THAT(required, HasSubstr(L"SILENT"));
    EXPECT_THAT(required, Not(HasSubstr(L"SUPPORTED")));
    const std::wstring supported = type.ExtractSupportedProtocols();
    EXPECT_THAT(supported, HasSubstr(L"SUPPORTED"));
    EXPECT_THAT(supported, Not(HasSubstr(L"SILENT")));
}

TEST_F(DeviceTypeTest, KeepsItselfWhenTheNewTextHasNone) {
    EXPECT_THROW(type.LoadFromXML(L"<FDT/>"), CBaseException);
    EXPECT_THROW(type.LoadFromXML(L"no document"), CBaseException);
    // A getter that answers shows that the old document is still there after both failures; an
    // object that never had one throws, as the next line shows.
    EXPECT_EQ(type.GetVerInfo_Name(), L"");
    EXPECT_THROW(CDeviceType().GetVerInfo_Name(), CBaseException);
}
