#include "DeviceModel/VirtualMemory.h"

#include <thread>

#include "DeviceModel/CompoundParameter.h"
#include "DeviceModel/IUINotificationOptimizer.h"
#include "DeviceModel/MethodVariableVM.h"
#include "DeviceModel/ModelTest.h"
#include "DeviceModel/NumericParameter.h"
#include "dtm/runtime/LogCapture.h"

namespace {

using Notes = std::vector<std::wstring>;

// Shows and hides another parameter by turns.
class HidingUpdater : public CUpdaterBase {
public:
    explicit HidingUpdater(CPrimitiveParameter& parameter)
        : CUpdaterBase(nullptr, nullptr, nullptr), parameter_(parameter) {}
    void UpdateOnChange() override {}
    void UpdateOnRefresh() override { parameter_.SetVisible(!parameter_.IsVisible()); }

private:
    CPrimitiveParameter& parameter_;
};

// Knows one parameter in one user interface.
struct ShownParameter : IUINotificationOptimizer {
    void Register(LONG, const std::wstring&) override {}
    bool IsRegistered(LONG id, const std::wstring& userInterface) override {
        return id == 2 && userInterface == L"UI";
    }
};

class VirtualMemoryTest : public ModelTest {
protected:
    CNumericParameter& first = *factory.CreateNumericParameter(1, L"first", ValueType::UInt8);
    CNumericParameter& second = *factory.CreateNumericParameter(2, L"second", ValueType::UInt16);

    void Receive(LONG id, USHORT value) {
        online.SetParameterRawData(id, reinterpret_cast<const BYTE*>(&value));
    }
};

using ParametersTest = ModelTest;
using MethodVariableVMTest = ModelTest;

}  // namespace

TEST_F(VirtualMemoryTest, HoldsEditsUntilTheyAreCommitted) {
    online.CreateWorkingCopy();
    second.SetFromEngineeringValue(L"258", error);
    EXPECT_EQ(online.GetBuffer(false)->ToHexString(), L"000000");
    EXPECT_EQ(online.GetEditedParameters(), std::vector<LONG>{2});
    EXPECT_TRUE(online.ResetWorkingCopy());
    EXPECT_FALSE(online.CommitWorkingCopy());
    EXPECT_FALSE(online.IsModified());

    second.SetFromEngineeringValue(L"258", error);
    EXPECT_TRUE(online.CommitWorkingCopy());
    EXPECT_TRUE(parameters.IsDataSetModified(DATASET_ONLINE));
    EXPECT_EQ(online.GetBuffer(false)->ToHexString(), L"000201");
    EXPECT_FALSE(online.IsWorkingCopyChanged());

    // A parameter that comes later has its place in both.
    CNumericParameter& late = *factory.CreateNumericParameter(3, L"", ValueType::UInt8);
    late.SetFromEngineeringValue(L"9", error);
    EXPECT_EQ(Bytes(), L"00020109");
}

TEST_F(VirtualMemoryTest, RawDataReachBothCopiesAndCountAsModified) {
    online.CreateWorkingCopy();
    Receive(2, 0x0102);
    EXPECT_EQ(online.GetBuffer(false)->ToHexString(), Bytes());
    EXPECT_FALSE(online.IsWorkingCopyChanged());
    EXPECT_TRUE(online.IsModified());
    online.ClearModified();
    Receive(2, 0x0102);
    EXPECT_FALSE(online.IsModified());
    EXPECT_EQ(second.GetValueStatus(), 4);
}

TEST_F(VirtualMemoryTest, TakesStoredDataOfAnyLength) {
    Receive(2, 0x0102);
    for (const wchar_t* text : {L"", L"FF", L"FFEEDDCC"}) {
        CBinaryBuffer stored;
        stored.AssignFromHexString(text);
        online.SetCurrentData(stored);
        second.GetEngineeringValue();
        Receive(2, 0x0102);
        EXPECT_EQ(second.GetEngineeringValue(), L"258");
    }
}

TEST_F(VirtualMemoryTest, TellsTheUserInterfaces) {
    first.SetLabel(L"label");
    EXPECT_EQ(notifications.Take(), Notes{});
    first.EnableNotifications(true);
    first.SetLabel(L"label");
    first.SetReadOnly(true);
    EXPECT_EQ(notifications.Take(), Notes{L"110:1"});

    first.GetDependentParameters() = {&second, nullptr};
    first.SetFromEngineeringValue(L"5", error);
    EXPECT_EQ(notifications.Take(), Notes{L"130:1"});
    EXPECT_FALSE(second.IsValueValid());
    Receive(1, 6);
    EXPECT_EQ(notifications.Take(), (Notes{L"100:1", L"100:2"}));
    Receive(1, 6);
    EXPECT_EQ(notifications.Take(), Notes{L"100:1"});
    online.NotifyText(100, L"12");
    online.NotifyText(100, L"x12");
    EXPECT_EQ(notifications.Take(), (Notes{L"100:12", L"100:x12"}));

    ShownParameter shown;
    online.SetNotificationOptimizer(&shown);
    online.AddNotificationTarget(L"Other");
    for (const LONG id : {1, 2}) online.Notify(110, id);
    online.NotifyText(130, L"");
    EXPECT_EQ(notifications.Take(), (Notes{L"110:2", L"130:", L"130:"}));
}

TEST_F(VirtualMemoryTest, ComparesWithAnotherMemory) {
    CParameterFactory other(&offline, nullptr);
    for (const auto& [id, valueType] : {std::pair{1, ValueType::UInt8}, {2, ValueType::UInt16}}) {
        other.CreateNumericParameter(id, L"", valueType);
    }
    EXPECT_EQ(online.GetDifferingParameters(offline), std::vector<LONG>{});
    Receive(2, 0x0100);
    EXPECT_EQ(online.GetDifferingParameters(offline), std::vector<LONG>{2});
    first.SetHandling(CPrimitiveParameter::Write);
    EXPECT_EQ(online.GetReadableParameters(), std::vector<LONG>{2});

    // In a buffer that is too short for its values.
    CBinaryBuffer buffer;
    buffer.AppendUInt16(0);
    EXPECT_FALSE(second.GetValueWrapper()->IsEqualToBuffer(buffer));
    online.SetBuffer(&buffer);
    EXPECT_THROW(second.GetRawData(), std::runtime_error);
    EXPECT_EQ(*first.GetRawData(), 0);
}

TEST_F(VirtualMemoryTest, KnowsItsParameters) {
    EXPECT_EQ(online.GetParameter(9), nullptr);
    EXPECT_THROW(online.GetPrimitiveParameter(9), std::runtime_error);
    EXPECT_THROW(online.GetNumericParameter(9), std::exception);

    factory.CreateNumericParameter(1, L"again", ValueType::UInt8);
    EXPECT_EQ(online.GetParameter(1)->GetName(), L"again");
    EXPECT_EQ(first.GetName(), L"first");  // whoever holds it may go on
    EXPECT_EQ(online.GetParameterIds(), (std::vector<LONG>{1, 2, 1}));
    EXPECT_EQ(services.GetNameLookup()->GetNameForID(1), L"first");
    EXPECT_EQ(services.GetNameLookup()->GetIDForName(L"again"), 1);
}

TEST_F(ParametersTest, KeepsAMemoryForEachNumber) {
    EXPECT_THROW(parameters.SelectVirtualMemory(7), std::runtime_error);
    EXPECT_FALSE(parameters.AddVirtualMemory(&offline, DATASET_ONLINE));
    EXPECT_EQ(offline.GetDataSetNumber(), DATASET_OFFLINE);
}

TEST_F(MethodVariableVMTest, KnowsItsVariablesByName) {
    CMethodVariableVM variables(nullptr, &services, L"MethodLocalVariables", false);
    CParameterFactory variableFactory(&variables, nullptr);
    CNumericParameter* value = variableFactory.CreateNumericParameter(0, L"val", ValueType::UInt16);
    variableFactory.CreateNumericParameter(1, L"val", ValueType::UInt16);
    EXPECT_EQ(variables.GetNumericVariable(L"val"), value);
    EXPECT_EQ(variables.GetVariable(L"other"), nullptr);
}

TEST_F(VirtualMemoryTest, LogsWrongAccess) {
    online.AddParameter(std::make_unique<CImageParameter>(L"", online, 3, L""), 3);
    CMethodVariableVM variables(nullptr, &services, L"", false);
    LogCapture log;
    online.GetParameter(9);
    EXPECT_THROW(online.GetPrimitiveParameter(3), std::runtime_error);
    variables.GetVariable(L"x");
    for (const LONG id : {1, -1, -1}) factory.CreateNumericParameter(id, L"", ValueType::UInt8);
    const std::wstring prefix = L", >>DeviceModel<<\n\n";
    EXPECT_EQ(log.GetRecords(),
              (Notes{L"Level: 1" + prefix + L"Access violation!\n##PARAMETER_ID_NOT_FOUND\n",
                     L"Level: 1" + prefix + L"Type violation!\n##PARAMETER_ID_NOT_FOUND\n",
                     L"Level: 1" + prefix + L"Access violation!\nLocal variable x does not exist\n",
                     L"Level: 1" + prefix + L"Access violation!\n##PARAMETER_ID_DUPLICATE\n",
                     L"Level: 2" + prefix +
                         L"Parameter with unknwon address used. Is this is a local varisble in a method?\n"
                         L"##PARAMETER_ID_DUPLICATE\n"}));
}

TEST_F(VirtualMemoryTest, IsCommittedWhileTheDeviceAnswers) {
    online.SetUIManager(nullptr);
    online.CreateWorkingCopy();
    second.AddUpdater(std::make_unique<HidingUpdater>(first));
    std::jthread device([&](std::stop_token stop) {
        for (USHORT value = 0; !stop.stop_requested(); ++value) {
            Receive(2, static_cast<USHORT>(value << 8 | (value & 0xFF)));
        }
    });
    for (int i = 0; i < 5000; ++i) {
        if (first.IsVisible()) first.SetFromEngineeringValue(std::to_wstring(i % 200), error);
        i % 3 ? online.CommitWorkingCopy() : online.ResetWorkingCopy();
        const ULONG value = second.GetValueWrapper()->GetUInt32();
        ASSERT_EQ(value >> 8, value & 0xFF);
        CBinaryBuffer copy;
        online.GetCurrentData(copy);
    }
}
