#include "DeviceModel/PrimitiveParameter.h"

#include "DeviceModel/ModelTest.h"
#include "DeviceModel/NumericParameter.h"
#include "dtm/runtime/LogCapture.h"

namespace {

using testing::HasSubstr;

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

struct Refusal : IValueChecker {
    bool Check(CPrimitiveParameter&, std::wstring& message) override {
        message = L"no";
        return false;
    }
    bool Correct(CPrimitiveParameter&) override { return false; }
};

class PrimitiveParameterTest : public ModelTest {
protected:
    CNumericParameter& parameter = *factory.CreateNumericParameter(1, L"", ValueType::UInt8);

    void Receive(BYTE value) { online.SetParameterRawData(1, &value); }
};

}  // namespace

TEST_F(PrimitiveParameterTest, RunsUpdatersInTheirOrder) {
    factory.CreateNumericParameter(2, L"", ValueType::UInt8);  // has none
    std::wstring notes;
    parameter.AddUpdater(std::make_unique<NotedUpdater>(notes, L'a'));
    parameter.AddUpdater(std::make_unique<NotedUpdater>(notes, L'b'));
    parameter.SetFromEngineeringValue(L"5", error);
    parameter.SetFromEngineeringValue(L"5", error);
    Receive(6);
    Receive(6);
    parameter.SetValueValid(false);
    Receive(6);
    EXPECT_EQ(notes, L"abABAB");
    EXPECT_EQ(notifications.Take(),
              (std::vector<std::wstring>{L"130:1", L"130:1", L"100:1", L"100:1", L"100:1"}));
    EXPECT_EQ(online.GetParametersWithUpdaters(), std::vector<LONG>{1});
}

TEST_F(PrimitiveParameterTest, AsksItsChecker) {
    parameter.SetValueChecker(std::make_unique<Refusal>());
    EXPECT_TRUE(parameter.ValidateValue(error));  // a value that may not be corrected stays
    parameter.AllowCorrection(true);
    EXPECT_FALSE(parameter.ValidateValue(error));
    EXPECT_EQ(error, L"no");
}

TEST_F(PrimitiveParameterTest, RunsMethodsAroundEditing) {
    NotedOperations operations;
    EXPECT_TRUE(parameter.ExecutePreEditAction());
    parameter.SetPreEditAction(5, &operations);
    EXPECT_TRUE(parameter.ExecutePreEditAction());
    EXPECT_TRUE(parameter.ExecutePostEditAction());
    EXPECT_EQ(operations.notes, L"5UI ");

    parameter.SetPostEditAction(9, &operations);
    LogCapture log;
    EXPECT_FALSE(parameter.ExecutePostEditAction());
    ASSERT_EQ(log.GetRecords().size(), 1u);
    EXPECT_THAT(log.GetRecords()[0], HasSubstr(L"CPrimitiveParameter::ExecutePostEditAction"));
    EXPECT_THAT(log.GetRecords()[0], HasSubstr(L"failed"));
}
