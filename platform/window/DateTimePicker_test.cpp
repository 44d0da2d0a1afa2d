/*
 * Drives a picker inside a parent window with typed keys and clicks, then compares the date it
 * reports and the notices it sent. The fixture starts at a leap day, so that a change of year or
 * month can meet a missing day. The notices gather in one string, which checks their number and
 * order together.
 */
#include "platform/window/DateTimePickerMessages.h"
#include "platform/window/Gdi.h"
#include "platform/window/MonthCalendar.h"
#include "platform/window/WindowTest.h"

namespace {

class DateTimePickerTest : public WindowTest {
protected:
    // Declared before the windows, because the parent's handler writes to it and members are
    // destroyed in reverse order.
    std::string notices;  // "d" changed, "c" closed
    TestWindow parent{{.rect = {0, 0, 400, 300}}, [this](UINT message, WPARAM, LPARAM lParam) {
                          if (message == WM_NOTIFY) {
                              const UINT code = reinterpret_cast<const NMHDR*>(lParam)->code;
                              notices += code == DTN_DATETIMECHANGE ? "d" : code == DTN_CLOSEUP ? "c" : "";
                          }
                          return std::optional<LRESULT>();
                      }};
    TestWindow picker{{.parent = parent, .rect = {10, 10, 160, 38}, .className = L"SysDateTimePick32"}};

    DateTimePickerTest() {
        Set(2024, 2, 29);
        SetFocus(picker);
    }

    bool Set(WORD year, WORD month, WORD day) {
        SYSTEMTIME time{};
        time.wYear = year;
        time.wMonth = month;
        time.wDay = day;
        return SendMessageW(picker, DTM_SETSYSTEMTIME, GDT_VALID, reinterpret_cast<LPARAM>(&time)) != 0;
    }
    std::vector<COLORREF> Seen() {
        // Lets pending painting finish, or the pixels could show an earlier state.
        PumpMessages();
        const HDC dc = GetDC(picker);
        std::vector<COLORREF> pixels;
        for (int x = 0; x < 120; ++x) {
            for (int y = 0; y < 28; ++y) pixels.push_back(GetPixel(dc, x, y));
        }
        ReleaseDC(picker, dc);
        return pixels;
    }
    std::string Date() {
        SYSTEMTIME time;
        EXPECT_EQ(SendMessageW(picker, DTM_GETSYSTEMTIME, 0, reinterpret_cast<LPARAM>(&time)), GDT_VALID);
        return std::to_string(time.wYear) + "-" + std::to_string(time.wMonth) + "-" +
               std::to_string(time.wDay);
    }
};

}  // namespace

TEST_F(DateTimePickerTest, HoldsPossibleDatesOnly) {
    EXPECT_FALSE(Set(2023, 2, 29));
    EXPECT_EQ(Date(), "2024-2-29");
    // The first three digits stay below the earliest year, and 2023 has no 29 February, so nothing
    // changes and no notice comes.
    Type(L"2023");
    EXPECT_EQ(Date(), "2024-2-29");
    Type(L"2028");
    EXPECT_EQ(Date(), "2028-2-29");
    Press(VK_RIGHT);
    Type(L"5");
    EXPECT_EQ(Date(), "2028-5-29");
    Press(VK_RIGHT);
    Type(L"32");
    EXPECT_EQ(Date(), "2028-5-3");
    // After the refused 32 the field must look just as if the program had set day 3, without a
    // trace of the typed digits.
    const auto refused = Seen();
    Set(2028, 5, 3);
    EXPECT_EQ(Seen(), refused);
    Press(VK_LEFT);
    Press(VK_UP);
    EXPECT_EQ(Date(), "2028-6-3");
    // One notice each for the year 2028, month 5, day 3 and the step to June; the refused digits
    // and both calls of Set add none.
    EXPECT_EQ(notices, "dddd");
}

TEST_F(DateTimePickerTest, StepsBackToTheMonthsEnd) {
    Press(VK_DOWN);
    EXPECT_EQ(Date(), "2023-2-28");
    Press(VK_RIGHT);
    Press(VK_RIGHT);
    // The year step has cut the day to 28, the last of February 2023, so a step up wraps to 1 and
    // the next one down returns to 28.
    Press(VK_UP);
    EXPECT_EQ(Date(), "2023-2-1");
    Press(VK_DOWN);
    EXPECT_EQ(Date(), "2023-2-28");
}

TEST_F(DateTimePickerTest, TakesADayOfTheCalendar) {
    // The picker is 150 wide, so 145 lies on its button.
    Click(picker, 145, 14);
    const HWND calendar = GetCapture();
    ASSERT_NE(calendar, nullptr);
    EXPECT_EQ(GetFocus(), HWND{picker});
    // February 2024 begins on a Thursday, in the first line of days.
    Click(calendar, 4 + 3 * 25 + 5, 4 + 24 + 18 + 5);
    EXPECT_EQ(Date(), "2024-2-1");
    EXPECT_EQ(notices, "dc");
    EXPECT_FALSE(IsWindow(calendar));

    Click(picker, 145, 14);
    // Down moves the calendar a week on. Escape drops that and adds only a "c"; Enter below takes
    // day 8 and adds "dc".
    Press(VK_DOWN);
    Press(VK_ESCAPE);
    EXPECT_EQ(Date(), "2024-2-1");
    EXPECT_EQ(notices, "dcc");
    Click(picker, 145, 14);
    Press(VK_DOWN);
    Press(VK_RETURN);
    EXPECT_EQ(Date(), "2024-2-8");
    EXPECT_EQ(notices, "dccdc");

    // Arrows beside the month's name show other months, without choosing a day.
    Press(VK_DOWN, VK_MENU);
    const HWND months = GetCapture();
    for (const int x : {170, 170, 10}) Click(months, x, 12);
    Press(VK_ESCAPE);
    EXPECT_EQ(Date(), "2024-2-8");
    Press(VK_DOWN, VK_MENU);
    // One click shows March. Its 31st stands in the last column, four lines below the first line
    // of days.
    Click(GetCapture(), 170, 12);
    Click(GetCapture(), 4 + 6 * 25 + 5, 4 + 24 + 5 * 18 + 5);  // the last Sunday
    EXPECT_EQ(Date(), "2024-3-31");
    EXPECT_EQ(notices, "dccdccdc");

    Click(picker, 145, 14);
    // A click outside closes the calendar without a change, hence a single "c".
    Click(parent, 300, 280);
    EXPECT_EQ(GetCapture(), nullptr);
    EXPECT_EQ(notices, "dccdccdcc");
}
