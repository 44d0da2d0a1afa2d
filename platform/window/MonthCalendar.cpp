/*
 * Shows one month as a grid of days and lets keys, wheel and clicks move through it for a date
 * picker. chosen_ is the selected day and shown_ the month on view: Choose sets both, while
 * ShowOtherMonth turns the page and leaves the selection alone. Paint and Press take their cells
 * from the same PlaceOfDay and FirstShownDay, so a click picks the day that is drawn there. The
 * picker exchanges dates by setDate and getDate and hears of clicks through NotifyCommand.
 */
#include "platform/window/MonthCalendar.h"

#include <algorithm>
#include <string>

#include "platform/system/Clock.h"
#include "platform/window/Input.h"
#include "platform/window/Rect.h"
#include "platform/window/ScrollBar.h"
#include "platform/window/Theme.h"

using namespace std::chrono;

namespace {

constexpr int cellWidth = 25;
constexpr int cellHeight = 18;
constexpr int headHeight = 24;  // the month's name between two arrows
// Enough for the worst case: 31 days starting on a Sunday need 6 + 31 = 37 of the 42 cells.
constexpr int weekRows = 6;
constexpr int daysOfWeek = 7;
constexpr int border = 4;

constexpr const wchar_t* monthNames[] = {L"January",   L"February", L"March",    L"April",
                                         L"May",       L"June",     L"July",     L"August",
                                         L"September", L"October",  L"November", L"December"};
constexpr const wchar_t* dayNames[] = {L"Mo", L"Tu", L"We", L"Th", L"Fr", L"Sa", L"Su"};

constexpr year_month_day firstDate = year(1601) / January / 1;
constexpr year_month_day lastDate = year(9999) / December / 31;

// A cell of the grid, whose first line has the names of the days.
RECT PlaceAt(int column, int line) {
    const int left = border + column * cellWidth;
    const int top = border + headHeight + line * cellHeight;
    return {left, top, left + cellWidth, top + cellHeight};
}

// The same day of another month, or that month's last one.
year_month_day InMonth(year_month month, day wanted) {
    const year_month_day last = month / std::chrono::last;
    // Going on from 31 January gives the last day of February. The 31 is not remembered, so the
    // next step lands on the same day number in March.
    return month / std::min(wanted, last.day());
}

sys_days Today() {
    SYSTEMTIME now;
    GetLocalTime(&now);
    return year(now.wYear) / now.wMonth / now.wDay;
}

}  // namespace

SIZE MonthCalendar::PreferredSize() {
    // One line more than the weeks, for the names of the days: 183 by 158 pixels.
    return {daysOfWeek * cellWidth + 2 * border, headHeight + (weekRows + 1) * cellHeight + 2 * border};
}

LRESULT MonthCalendar::OnMessage(UINT message, WPARAM wParam, LPARAM lParam) {
    // The signed macros matter, as a captured mouse can be left of or above the window. For
    // messages without a position the value goes unused.
    const POINT point{GET_X_LPARAM(lParam), GET_Y_LPARAM(lParam)};
    switch (message) {
        case WM_NCCREATE:
            // Listener() gives this window, so it is stored at the first chance; the base class
            // still gets the message.
            picker_ = static_cast<HWND>(reinterpret_cast<const CREATESTRUCTW*>(lParam)->lpCreateParams);
            break;
        case setDate: Choose(*reinterpret_cast<const Date*>(lParam)); return 0;
        case getDate: *reinterpret_cast<Date*>(lParam) = chosen_; return 0;

        case WM_KEYDOWN:
            if (OnKey(wParam)) return 0;
            break;
        // Only the sign counts: one message turns one page, however many lines it stands for.
        case WM_MOUSEWHEEL: ShowOtherMonth(LinesOfWheel(wParam) > 0 ? 1 : -1); return 0;
        case WM_LBUTTONDOWN: Press(point); return 0;
        case WM_CAPTURECHANGED: NotifyCommand(abandoned); return 0;
        default: break;
    }
    return Control::OnMessage(message, wParam, lParam);
}

void MonthCalendar::Choose(sys_days day) {
    // Stepping past either end stays on the end, so the left arrow on 1 January 1601 changes
    // nothing.
    chosen_ = std::clamp(day, sys_days(firstDate), sys_days(lastDate));
    shown_ = chosen_.year() / chosen_.month();
    Repaint();
}

void MonthCalendar::ShowOtherMonth(int months) {
    // Adding months carries into the year, so December is followed by the next January.
    shown_ = std::clamp(shown_ + std::chrono::months(months), firstDate.year() / firstDate.month(),
                        lastDate.year() / lastDate.month());
    Repaint();
}

bool MonthCalendar::OnKey(WPARAM key) {
    // As a count of days it steps over the ends of months and years. Whole months go through
    // InMonth instead, because the same day may not exist there.
    const sys_days day = chosen_;
    const year_month month = chosen_.year() / chosen_.month();
    switch (key) {
        case VK_LEFT: Choose(day - days(1)); return true;
        case VK_RIGHT: Choose(day + days(1)); return true;
        case VK_UP: Choose(day - days(daysOfWeek)); return true;
        case VK_DOWN: Choose(day + days(daysOfWeek)); return true;
        case VK_PRIOR: Choose(InMonth(month - months(1), chosen_.day())); return true;
        case VK_NEXT: Choose(InMonth(month + months(1), chosen_.day())); return true;
        case VK_HOME: Choose(month / 1); return true;
        case VK_END: Choose(month / last); return true;
        default: return false;
    }
}

void MonthCalendar::Press(POINT point) {
    const RECT client = ClientRect();
    // With the mouse captured, clicks outside the window arrive here as well.
    if (!PtInRect(&client, point)) {
        NotifyCommand(abandoned);
        return;
    }
    // The arrows are one cell wide. At the preferred width of 183, x below 29 goes back and x from
    // 154 on goes forward; the name between them does nothing.
    if (point.y < border + headHeight) {
        if (point.x < border + cellWidth) ShowOtherMonth(-1);
        if (point.x >= client.right - border - cellWidth) ShowOtherMonth(1);
        return;
    }
    for (int cell = 0; cell < weekRows * daysOfWeek; ++cell) {
        const RECT place = PlaceOfDay(cell);
        if (!PtInRect(&place, point)) continue;
        // Days of the neighbouring months can be picked too, and shown_ then follows. Clicks on
        // the names of the days match no cell.
        Choose(FirstShownDay() + days(cell));
        NotifyCommand(clicked);
        return;
    }
}

// --- places ---

// The Monday on or before the first of the month.
sys_days MonthCalendar::FirstShownDay() const {
    const sys_days first = shown_ / 1;
    // The difference of two weekdays is always 0 to 6, so a Sunday goes back six days. For May
    // 2024, which began on a Wednesday, it is 2 and the grid starts on 29 April.
    return first - (weekday(first) - Monday);
}

RECT MonthCalendar::PlaceOfDay(int cell) {
    return PlaceAt(cell % daysOfWeek, cell / daysOfWeek + 1);
}

void MonthCalendar::Paint(HDC dc) {
    const RECT client = ClientRect();
    const COLORREF text = GetSysColor(COLOR_WINDOWTEXT);
    FillWith(dc, client, GetSysColor(COLOR_WINDOW));
    SetBkMode(dc, TRANSPARENT);
    SetTextColor(dc, text);
    const auto write = [&](const std::wstring& words, RECT place) {
        DrawTextW(dc, words.c_str(), -1, &place, DT_SINGLELINE | DT_CENTER | DT_VCENTER);
    };

    const int month = static_cast<int>(static_cast<unsigned>(shown_.month()));
    RECT head{border, border, client.right - border, border + headHeight};
    write(std::wstring(monthNames[month - 1]) + L" " + std::to_wstring(static_cast<int>(shown_.year())),
          head);
    DrawArrow(dc, {head.left, head.top, head.left + cellWidth, head.bottom}, Arrow::Left, text);
    DrawArrow(dc, {head.right - cellWidth, head.top, head.right, head.bottom}, Arrow::Right, text);

    for (int day = 0; day < daysOfWeek; ++day) write(dayNames[day], PlaceAt(day, 0));
    FillWith(dc,
             {border, border + headHeight + cellHeight - 1, client.right - border,
              border + headHeight + cellHeight},
             quietFrameColor);

    const sys_days today = Today();
    for (int cell = 0; cell < weekRows * daysOfWeek; ++cell) {
        const sys_days date = FirstShownDay() + days(cell);
        const year_month_day parts = date;
        const RECT place = PlaceOfDay(cell);
        // The fill comes first, then today's frame, then the number, as each would be covered by
        // the one before it in the other order. The chosen day's text colour takes precedence over
        // the grey of other months.
        const bool isChosen = parts == chosen_;
        if (isChosen) FillWith(dc, place, GetSysColor(COLOR_HIGHLIGHT));
        if (date == today) FrameWith(dc, place, GetSysColor(COLOR_HIGHLIGHT));
        SetTextColor(dc, GetSysColor(isChosen                          ? COLOR_HIGHLIGHTTEXT
                                     : parts.month() == shown_.month() ? COLOR_WINDOWTEXT
                                                                       : COLOR_GRAYTEXT));
        write(std::to_wstring(static_cast<unsigned>(parts.day())), place);
    }
}
