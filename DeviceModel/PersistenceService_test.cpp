#include "DeviceModel/PersistenceService.h"

#include <random>

#include "DeviceModel/NumericParameter.h"
#include "DeviceModel/ServiceTest.h"
#include "dtm/object/StringObject.h"
#include "dtm/object/TestStatus.h"
#include "dtm/runtime/BaseException.h"
#include "dtm/runtime/ComApartment.h"
#include "dtm/runtime/FdtEnumerations.h"

namespace {

using testing::HasSubstr;
using testing::SizeIs;

class PersistenceServiceTest : public ModelTest {
protected:
    PersistenceServiceTest() {
        for (CVirtualMemory* memory : {&online, &offline}) {
            CParameterFactory target(memory, nullptr);
            for (const LONG id : {1, 2}) target.CreateNumericParameter(id, L"", ValueType::UInt16);
        }
        offline.CreateWorkingCopy();
    }

    void Set(CVirtualMemory& memory, LONG id, const wchar_t* value) {
        EXPECT_TRUE(memory.GetPrimitiveParameter(id)->SetFromEngineeringValue(value, error));
    }
    // Both data sets as stored: online, then offline.
    std::wstring Values() {
        return online.GetBuffer(false)->ToHexString() + L" " + offline.GetBuffer(false)->ToHexString();
    }
    static std::wstring Document(const std::wstring& online, const std::wstring& offline,
                                 const wchar_t* version = L"1") {
        return std::wstring(L"<DeviceModel version='") + version + L"'><OnlineData>" + online +
               L"</OnlineData><OfflineData>" + offline + L"</OfflineData><AdditionalData/></DeviceModel>";
    }

    ComApartment apartment;
    NotedFrame frame;
    TestStatus status;
    CPersistenceService service{services, parameters, frame, status};
};

}  // namespace

TEST_F(PersistenceServiceTest, StoresAppliedValuesAndAdditionalItems) {
    CStringObject note;
    note.LoadFromXML(L"a <note>");
    service.RegisterAdditionalData(&note, L"Note");
    service.RegisterAdditionalData(nullptr, L"Note");
    Set(online, 1, L"258");
    Set(offline, 1, L"3");
    offline.CommitWorkingCopy();
    Set(offline, 2, L"99");  // not applied
    EXPECT_TRUE(service.IsModified());
    const std::wstring stored = service.WriteToXML();
    const std::wstring values = Values();
    EXPECT_EQ(values, L"02010000 03000000");

    Set(online, 1, L"7");
    note.LoadFromXML(L"other");
    service.LoadFromXML(stored);
    EXPECT_EQ(Values(), values);
    EXPECT_EQ(offline.GetBuffer(true)->ToHexString(), L"03000000");
    EXPECT_EQ(note.WriteToXML(), L"a <note>");
    EXPECT_FALSE(service.IsModified());
    EXPECT_THAT(frame.errors, SizeIs(0));
}

TEST_F(PersistenceServiceTest, LoadsWhatCanBeLoaded) {
    const struct {
        std::wstring document;
        const wchar_t* values;
        std::size_t errors;
    } cases[] = {
        {Document(L"01000200", L"03000400"), L"01000200 03000400", 0},
        {Document(L"0500", L"0600"), L"05000200 06000400", 0},  // an older, shorter data set
        {Document(L"odd", L"07000000"), L"05000200 07000000", 1},
        {Document(L"08000000", L"0"), L"08000000 07000000", 1},
        {L"<DeviceModel version='1'><OfflineData>09000000</OfflineData></DeviceModel>", L"08000000 09000000",
         1},
        {Document(L"00000000", L"00000000", L"2"), L"08000000 09000000", 1},
        {Document(L"00000000", L"00000000", L"-1"), L"08000000 09000000", 1},
        {L"<DeviceModel", L"08000000 09000000", 1},
    };
    for (const auto& each : cases) {
        frame.errors.clear();
        status.dataSetState = DataSetState::ValidModified;
        service.LoadFromXML(each.document);
        EXPECT_EQ(Values(), each.values);
        EXPECT_THAT(frame.errors, SizeIs(each.errors));
        EXPECT_EQ(status.dataSetState == DataSetState::InvalidModified, each.errors > 0);
    }
}

TEST_F(PersistenceServiceTest, FailsWithATextAndTellsNobody) {
    CStringObject item;
    service.RegisterAdditionalData(&item, L"no name of an element");
    try {
        service.WriteToXML();
        ADD_FAILURE();
    } catch (const CBaseException& failure) {
        EXPECT_THAT(failure.GetErrorText(), HasSubstr(L"PERSISTENCE_SERVICE_ERROR_SAVING_DATA"));
    }
    EXPECT_THAT(frame.errors, SizeIs(0));
}

TEST_F(PersistenceServiceTest, SurvivesDamagedDocuments) {
    const std::wstring good = Document(L"01000200", L"03000400");
    std::mt19937 random(11);
    for (int i = 0; i < 3000; ++i) {
        std::wstring damaged = good;
        for (int n = 0; n < 3; ++n) damaged[random() % damaged.size()] = L"<>'/0FgX "[random() % 9];
        service.LoadFromXML(damaged);
        ASSERT_EQ(Values().size(), 17u);
    }
}
