/*
 * Checks both kinds of date parameter by entering text and comparing the resulting text and stored
 * bytes, or the error. The cases sit at the edges of the ranges.
 */
#include "DeviceModel/DateParameter.h"

#include "DeviceModel/CustomDateParameter.h"
#include "DeviceModel/ModelTest.h"

using DateParameterTest = ModelTest;

TEST_F(DateParameterTest, StoresDates) {
    CDateParameter date(L"", online, 1);
    date.ApplyDefaultValue();
    EXPECT_EQ(date.GetEngineeringValue(), L"2000-01-01");
    // A month of one digit and trailing text are accepted.
    EXPECT_EQ(EditToBytes(date, L"2009-3-17x"), L"2009-03-17=11036D");
    // Only the range of each field counts, so February 31 passes. The last byte, FF, is 2155 -
    // 1900 = 255.
    EXPECT_EQ(EditToBytes(date, L"2155-02-31"), L"2155-02-31=1F02FF");
    // The days 257 and 4294967297 would both turn into 1 if they were cut to 8 or 32 bits before
    // the check.
    for (const wchar_t* text : {L"1899-12-31", L"2156-01-01", L"2009-13-01", L"17.03.2009", L"2009-01-257",
                                L"2009-01-4294967297", L""}) {
        EXPECT_EQ(EditToBytes(date, text), L"##DATEPARAMETER_INVALID_DATE_FORMAT");
    }
}

TEST_F(DateParameterTest, CountsDaysFromADateOfTheDevice) {
    using namespace std::chrono;
    CCustomDateParameter shortCount(L"", online, 1, year(2000) / March / 1, false);
    EXPECT_EQ(EditToBytes(shortCount, L"2000-04-30"), L"2000-04-30=3C00");
    // The first two lie before the first day; the other two are not in the calendar.
    for (const wchar_t* text : {L"1999-12-31", L"2000-02-29", L"2001-02-29", L"2000-04-300"}) {
        EXPECT_EQ(EditToBytes(shortCount, text), L"TODO");
    }
    // 2179-08-06 is day 65536, one more than two bytes can hold.
    for (const wchar_t* text : {L"2179-08-06", L"x"}) {
        EXPECT_EQ(EditToBytes(shortCount, text), L"##TIMEPARAMETER_INVALID_TIME_FORMAT");
    }
    CCustomDateParameter longCount(L"", online, 2, year(2000) / March / 1, true);
    // 3C00 is still the 60 of the first parameter. The four bytes after it are 65536, lowest byte
    // first.
    EXPECT_EQ(EditToBytes(longCount, L"2179-08-06"), L"2179-08-06=3C0000000100");
}
