#include "DeviceModel/VirtualMemory.h"

#include <thread>

#include "DeviceModel/MethodVariableVM.h"
#include "DeviceModel/ModelTest.h"
#include "DeviceModel/NumericParameter.h"

namespace {

using Notes = std::vector<std::wstring>;

// Notes in which order updaters run.
class NotedUpdater : public CUpdaterBase {
public:
    NotedUpdater(std::wstring& notes, wchar_t note)
        : CUpdaterBase(nullptr, nullptr, nullptr), notes_(notes), note_(note) {}
    void UpdateOnChange() override { notes_ += note_; }
    void UpdateOnRefresh() override { notes_ += static_cast<wchar_t>(note_ - L'a' + L'A'); }

private:
    std::wstring& notes_;
    wchar_t note_;
};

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

struct Refusal : IValueChecker {
    bool Check(CPrimitiveParameter&, std::wstring& message) override {
        message = L"no";
        return false;
    }
    bool Correct(CPrimitiveParameter&) override { return false; }
};

class VirtualMemoryTest : public ModelTest {
protected:
    CNumericParameter& first = *factory.CreateNumericParameter(1, L"first", ValueType::UInt8);
    CNumericParameter& second = *factory.CreateNumericParameter(2, L"second", ValueType::UInt16);

    void Receive(LONG id, USHORT value) {
        online.SetParameterRawData(id, reinterpret_cast<const BYTE*>(&value));
    }
};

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
}

TEST_F(VirtualMemoryTest, RunsUpdatersInTheirOrder) {
    std::wstring notes;
    first.AddUpdater(std::make_unique<NotedUpdater>(notes, L'a'));
    first.AddUpdater(std::make_unique<NotedUpdater>(notes, L'b'));
    first.SetFromEngineeringValue(L"5", error);
    first.SetFromEngineeringValue(L"5", error);
    Receive(1, 6);
    Receive(1, 6);
    first.SetValueValid(false);
    Receive(1, 6);
    EXPECT_EQ(notes, L"abABAB");
    EXPECT_EQ(notifications.Take(), (Notes{L"130:1", L"130:1", L"100:1", L"100:1", L"100:1"}));
    EXPECT_EQ(online.GetParametersWithUpdaters(), std::vector<LONG>{1});

    first.SetValueChecker(std::make_unique<Refusal>());
    EXPECT_TRUE(first.ValidateValue(error));
    first.AllowCorrection(true);
    EXPECT_FALSE(first.ValidateValue(error));
    EXPECT_EQ(error, L"no");
}

TEST_F(VirtualMemoryTest, KnowsItsParameters) {
    EXPECT_EQ(online.GetParameter(9), nullptr);
    EXPECT_THROW(online.GetPrimitiveParameter(9), std::runtime_error);
    EXPECT_THROW(online.GetNumericParameter(9), std::exception);
    EXPECT_THROW(parameters.SelectVirtualMemory(7), std::runtime_error);
    EXPECT_FALSE(parameters.AddVirtualMemory(&offline, DATASET_ONLINE));
    EXPECT_EQ(offline.GetDataSetNumber(), DATASET_OFFLINE);

    factory.CreateNumericParameter(1, L"again", ValueType::UInt8);
    EXPECT_EQ(online.GetParameter(1)->GetName(), L"again");
    EXPECT_EQ(first.GetName(), L"first");  // whoever holds it may go on
    EXPECT_EQ(online.GetParameterIds(), (std::vector<LONG>{1, 2, 1}));
    EXPECT_EQ(services.GetNameLookup()->GetNameForID(1), L"first");
    EXPECT_EQ(services.GetNameLookup()->GetIDForName(L"again"), 1);

    CMethodVariableVM variables(nullptr, &services, L"MethodLocalVariables", false);
    CParameterFactory variableFactory(&variables, nullptr);
    CNumericParameter* value = variableFactory.CreateNumericParameter(0, L"val", ValueType::UInt16);
    variableFactory.CreateNumericParameter(1, L"val", ValueType::UInt16);
    EXPECT_EQ(variables.GetNumericVariable(L"val"), value);
    EXPECT_EQ(variables.GetVariable(L"other"), nullptr);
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
