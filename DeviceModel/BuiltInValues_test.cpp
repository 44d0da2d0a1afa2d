#include "DeviceModel/BuiltInValues.h"

#include "DeviceModel/BuiltInLibraryBase.h"
#include "DeviceModel/NumericParameter.h"
#include "DeviceModel/ServiceTest.h"

namespace {

using testing::ElementsAre;

// `online` stands for the data set, `offline` for a method's copy of it.
class BuiltInValuesTest : public ModelTest {
protected:
    BuiltInValuesTest() {
        for (CVirtualMemory* memory : {&online, &offline}) {
            CParameterFactory target(memory, nullptr);
            for (const LONG id : {1, 2, 3}) {
                target.CreateScaledNumericParameter(id, L"", ValueType::UInt16, 0, 65535, 0.001)
                    ->SetDisplayFormat(L"%.1f");
            }
            target.CreateNumericParameter(4, L"", ValueType::Int8);
        }
        SetRaw(offline, 1, 1234);
        SetRaw(offline, 3, 5);
    }

    static void SetRaw(CVirtualMemory& memory, LONG id, USHORT value) {
        memory.GetPrimitiveParameter(id)->GetValueWrapper()->SetUInt16(value);
    }
    static std::vector<int> Raw(CVirtualMemory& memory) {
        std::vector<int> values;
        for (const LONG id : {1, 2, 3}) {
            values.push_back(memory.GetPrimitiveParameter(id)->GetValueWrapper()->GetUInt16());
        }
        return values;
    }

    ScriptedCommunication device;
};

}  // namespace

TEST_F(BuiltInValuesTest, SendTheExactValuesAndLeaveTheDataSet) {
    std::vector<std::vector<int>> sent;
    device.onWrite = [&](LONG) { sent.push_back(Raw(online)); };
    CBuiltInSendAllValues(&offline, &online, &device).Execute();
    EXPECT_THAT(device.log, ElementsAre(L"1!", L"3!"));
    EXPECT_THAT(sent, ElementsAre(ElementsAre(1234, 0, 0), ElementsAre(0, 0, 5)));
    EXPECT_THAT(Raw(online), ElementsAre(0, 0, 0));

    device.onWrite = [](LONG id) {
        if (id == 3) throw std::runtime_error("no answer");
    };
    CBuiltInSendAllValues failing(&offline, &online, &device);
    EXPECT_THROW(failing.Execute(), CBuiltInAbortException);
    EXPECT_EQ(failing.GetStatus(), 2);
    EXPECT_THAT(Raw(online), ElementsAre(0, 0, 0));
}

TEST_F(BuiltInValuesTest, ReadAndSaveValues) {
    device.onRead = [&](LONG id) { SetRaw(online, id, 77); };
    CBuiltInReadValue(&offline, &online, &device, 2).Execute();
    EXPECT_THAT(Raw(offline), ElementsAre(1234, 77, 5));
    EXPECT_THAT(Raw(online), ElementsAre(0, 0, 0));

    CBuiltInSaveValues save(&offline, &online);
    save.Execute();
    EXPECT_EQ(save.GetStatus(), 0);
    EXPECT_THAT(Raw(online), ElementsAre(1234, 77, 5));
}

TEST_F(BuiltInValuesTest, AssignWhatTheTypeCanHold) {
    const struct {
        LONG id;
        double value;
        LONG status;
    } cases[] = {{1, 65535.9, 1}, {1, 65536, 0}, {1, -1, 0}, {4, -128, 1}, {4, 128, 0}, {9, 1, 0}};
    for (const auto& [id, value, status] : cases) {
        CBuiltInValueAssign assign(&online, id, value);
        assign.Execute();
        EXPECT_EQ(assign.GetStatus(), status) << id << " " << value;
    }
    CBuiltInVarAssign same(&offline, 2, 1);
    same.Execute();
    EXPECT_EQ(same.GetStatus(), 1);
    CBuiltInVarAssign other(&offline, 4, 1);
    other.Execute();
    EXPECT_EQ(other.GetStatus(), 0);
}
