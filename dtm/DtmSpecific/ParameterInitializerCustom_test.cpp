#include "dtm/DtmSpecific/ParameterInitializerCustom.h"

#include <numeric>

#include "dtm/DtmSpecific/DescriptionTest.h"

namespace {

class ParameterInitializerCustom : public DescriptionTest {
protected:
    ParameterInitializerCustom() { CParameterInitializerCustom(&memory_, &services_, nullptr).Initialize(); }
};

TEST_F(ParameterInitializerCustom, KeepsTheLayoutOfStoredDataSets) {
    std::vector<LONG> expected(172);
    std::iota(expected.begin(), expected.end(), 4);
    for (const LONG id : {1028, 1020, 1021, 1022, 1023, 1024, 1025, 1026, 1027, 1029, 1030, 1031}) {
        expected.push_back(id);
    }
    EXPECT_EQ(memory_.GetParameterIds(), expected);
    EXPECT_EQ(CountBytes(), 635u);
}

TEST_F(ParameterInitializerCustom, DescribesTheCyclicValues) {
    struct {
        LONG id;
        const wchar_t* value;
        const wchar_t* unit;
        LONG handling;
        LONG direction;
    } const cases[] = {
        {1020, L"0.0", L"%", 2, 2},  {1021, L"0", L"", 2, 2},        {1022, L"0", L"", 0, 1},
        {1025, L"50.0", L"%", 0, 1}, {1026, L"0", L"\u00B0C", 0, 1}, {1028, L"0", L"", 2, 2},
        {1030, L"", L"", 2, 0},
    };
    for (const auto& [id, value, unit, handling, direction] : cases) {
        CPrimitiveParameter& parameter = *memory_.GetPrimitiveParameter(id);
        EXPECT_EQ(parameter.GetEngineeringValue(), value) << id;
        EXPECT_EQ(parameter.GetDisplayUnit(), unit) << id;
        EXPECT_EQ(parameter.GetHandling(), handling) << id;
        EXPECT_EQ(parameter.GetProcessDataDirection(), direction) << id;
    }
    std::wstring error;
    EXPECT_TRUE(memory_.GetPrimitiveParameter(1020)->SetFromEngineeringValue(L"100", error));
    EXPECT_FALSE(memory_.GetPrimitiveParameter(1020)->SetFromEngineeringValue(L"100.1", error));
}

TEST_F(ParameterInitializerCustom, HasATextForEveryKey) {
    ExpectTextsOfEveryParameter(memory_);
}

}  // namespace
