#include "DeviceModel/TimeParameter.h"

#include "DeviceModel/ModelTest.h"

using TimeParameterTest = ModelTest;

TEST_F(TimeParameterTest, StoresTimes) {
    using enum CTimeParameter::Mode;
    constexpr wchar_t noTime[] = L"##TIMEPARAMETER_INVALID_TIME_FORMAT";
    const struct {
        CTimeParameter::Mode mode;
        const wchar_t* text;
        const wchar_t* stored;
    } cases[] = {
        {DateAndTime, L"1984-01-02 13:05:00.250", L"1984-01-02 13:05:00.250=5AB1CE020100"},
        {DateAndTime, L"2163-06-06 23:59:59.999", L"2163-06-06 23:59:59.999=FF5B2605FFFF"},
        {DateAndTime, L"1983-12-31 23:59:59.999", noTime},
        {DateAndTime, L"1984-01-01 24:00:00.000", noTime},
        {DateAndTime, L"1984-01-01 00:00:00.1000", noTime},
        {DateAndTime, L"2163-06-07 00:00:00.000", noTime},
        {DateAndTime, L"1984-02-30 00:00:00.000", noTime},
        {TimeOfDay, L"13:05:00.250", L"13:05:00.250=5AB1CE020000"},
        {Duration, L"3Days-13:05:00.250", L"3Days-13:05:00.250=5AB1CE020300"},
        {Duration, L"70000Days-00:00:00.000", noTime},
        {Duration, L"-1Days-00:00:00.000", noTime},
    };
    for (const auto& [mode, text, stored] : cases) {
        CBinaryBuffer buffer;
        online.SetBuffer(&buffer);
        CTimeParameter time(L"", online, 1, mode);
        EXPECT_EQ(EditToBytes(time, text), stored);
    }
    // A device may count beyond a day.
    CTimeParameter time(L"", offline, 1, TimeOfDay);
    time.GetValueWrapper()->SetMilliseconds(90000000);
    EXPECT_EQ(time.GetEngineeringValue(), L"25:00:00.000");
    CTimeParameter date(L"", offline, 2, DateAndTime);
    date.GetValueWrapper()->SetMilliseconds(90000000);
    EXPECT_EQ(date.GetEngineeringValue(), L"1984-01-02 01:00:00.000");
}
