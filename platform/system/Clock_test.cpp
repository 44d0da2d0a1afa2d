#include "platform/system/Clock.h"

#include <cmath>
#include <gtest/gtest.h>

namespace {

TEST(Clock, DaysAreDates) {
    const struct {
        double date;
        SYSTEMTIME time;
    } cases[] = {
        {0, {1899, 12, 6, 30, 0, 0, 0, 0}},      {-1.25, {1899, 12, 5, 29, 6, 0, 0, 0}},
        {36526.5, {2000, 1, 6, 1, 12, 0, 0, 0}}, {45351 + 86399.0 / 86400, {2024, 2, 4, 29, 23, 59, 59, 0}},
        {-657434, {100, 1, 5, 1, 0, 0, 0, 0}},
    };
    for (const auto& [date, expected] : cases) {
        SYSTEMTIME time;
        ASSERT_TRUE(VariantTimeToSystemTime(date, &time)) << date;
        EXPECT_EQ(expected.wYear, time.wYear);
        EXPECT_EQ(expected.wMonth, time.wMonth);
        EXPECT_EQ(expected.wDayOfWeek, time.wDayOfWeek) << date;
        EXPECT_EQ(expected.wDay, time.wDay);
        EXPECT_EQ(expected.wHour, time.wHour);
        EXPECT_EQ(expected.wMinute, time.wMinute);
        EXPECT_EQ(expected.wSecond, time.wSecond);
        double back = 0;
        EXPECT_TRUE(SystemTimeToVariantTime(&time, &back));
        EXPECT_DOUBLE_EQ(date, back);
    }
    SYSTEMTIME time;
    for (const double date : {-657435.0, 2958466.0, 1e300, std::nan("")}) {
        EXPECT_FALSE(VariantTimeToSystemTime(date, &time)) << date;
    }
    double date = 0;
    const SYSTEMTIME noDate{2023, 2, 0, 29, 0, 0, 0, 0};
    EXPECT_FALSE(SystemTimeToVariantTime(&noDate, &date));
    EXPECT_EQ(L"", GetDateFormatW(noDate));
}

TEST(Clock, ShortDateShowsTheWholeYear) {
    setenv("LC_ALL", "C", 1);
    EXPECT_EQ(L"02/29/2024", GetDateFormatW({2024, 2, 0, 29, 0, 0, 0, 0}));
    unsetenv("LC_ALL");
}

TEST(Clock, LocalTimeFollowsTheTimeZone) {
    const auto getMinuteAt = [](const char* zone) {
        setenv("TZ", zone, 1);
        SYSTEMTIME local, utc;
        do {
            GetSystemTime(&utc);
            GetLocalTime(&local);
        } while (local.wSecond < utc.wSecond);  // the minute has ended in between
        return (local.wMinute - utc.wMinute + 60) % 60;
    };
    EXPECT_EQ(getMinuteAt("UTC0"), 0);
    EXPECT_EQ(getMinuteAt("IST-5:30"), 30);
    unsetenv("TZ");
}

}  // namespace
