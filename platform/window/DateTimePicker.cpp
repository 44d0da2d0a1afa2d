/*
 * Edits a date part by part, or through a calendar that pops up. Typing, stepping and choosing all
 * end in ChangeAsUser, which drops impossible or unchanged dates and notifies the listener; Set
 * takes a program's date without a notice. The day lives in date_ and the time of day in time_,
 * and Get joins them. While calendar_ is set the calendar is open, and OnKey sends it the keys.
 */
#include "platform/window/DateTimePicker.h"

#include <algorithm>
#include <utility>

#include "platform/system/FormatText.h"
#include "platform/window/DateTimePickerMessages.h"
#include "platform/window/Input.h"
#include "platform/window/MonthCalendar.h"
#include "platform/window/Rect.h"
#include "platform/window/SystemValues.h"

using namespace std::chrono;

namespace {

constexpr int margin = 4;
constexpr int lastPart = 2;
// Indexed by Part, so the order must stay that of the enumeration.
constexpr std::size_t digitsOfPart[] = {4, 2, 2};

bool IsPossible(const year_month_day& date) {
    // The lower limit also holds back half-typed years: of 2028, the steps 2, 20 and 202 are
    // refused and only the fourth digit counts.
    return date.ok() && date.year() >= year(1601) && date.year() <= year(9999);
}

}  // namespace

DateTimePicker::DateTimePicker(HWND window) : DropDownField(window) {
    SYSTEMTIME now;
    GetLocalTime(&now);
    // Gives date_ its first value; the other methods rely on it being a possible date.
    Set(now);
}

LRESULT DateTimePicker::OnMessage(UINT message, WPARAM wParam, LPARAM lParam) {
    switch (message) {
        case DTM_GETSYSTEMTIME: *reinterpret_cast<SYSTEMTIME*>(lParam) = Get(); return GDT_VALID;
        case DTM_SETSYSTEMTIME:
            return wParam == GDT_VALID && Set(*reinterpret_cast<const SYSTEMTIME*>(lParam));

        case WM_COMMAND:
            if (calendar_ && reinterpret_cast<HWND>(lParam) == calendar_) {
                // Any code but clicked closes the calendar and leaves the date as it was.
                Close(HIWORD(wParam) == MonthCalendar::clicked);
            }
            return 0;
        // Unlike Close, this sends no notice. The member is cleared first, so messages during the
        // destruction find no open calendar.
        case WM_DESTROY: DestroyWindow(std::exchange(calendar_, nullptr)); break;

        case WM_GETDLGCODE: return KeysItWants(reinterpret_cast<const MSG*>(lParam), calendar_);
        case WM_KEYDOWN:
            if (OnKey(wParam)) return 0;
            break;
        case WM_SYSKEYDOWN:  // with Alt
            if (wParam != VK_DOWN && wParam != VK_UP) break;
            calendar_ ? Close(false) : Open();
            return 0;
        case WM_CHAR:
            if (wParam >= L'0' && wParam <= L'9') TypeDigit(static_cast<wchar_t>(wParam));
            return 0;
        case WM_LBUTTONDOWN: Press(GET_X_LPARAM(lParam)); return 0;

        case WM_KILLFOCUS:
            // Choosing the same part again discards its unfinished digits, so the field shows the
            // date it really holds.
            ChoosePart(part_);
            Close(false);
            break;
        case WM_ENABLE:
            if (!wParam) Close(false);
            break;
        default: break;
    }
    return DropDownField::OnMessage(message, wParam, lParam);
}

// --- the date ---

bool DateTimePicker::Set(const SYSTEMTIME& time) {
    const Date date(year(time.wYear), month(time.wMonth), day(time.wDay));
    // Checked before anything is stored: a refused date leaves the old one, and any digits being
    // typed, untouched.
    if (!IsPossible(date)) return false;
    time_ = time;
    date_ = date;
    typing_ = false;
    Repaint();
    return true;
}

SYSTEMTIME DateTimePicker::Get() const {
    SYSTEMTIME time = time_;
    time.wYear = static_cast<WORD>(static_cast<int>(date_.year()));
    time.wMonth = static_cast<WORD>(static_cast<unsigned>(date_.month()));
    time.wDay = static_cast<WORD>(static_cast<unsigned>(date_.day()));
    // Computed from date_, because the weekday in time_ goes stale once the user changes the date.
    // Both count from Sunday as 0, so 2024-02-29, a Thursday, gives 4.
    time.wDayOfWeek = static_cast<WORD>(weekday(date_).c_encoding());
    return time;
}

void DateTimePicker::ChangeAsUser(const Date& date) {
    if (date == date_ || !IsPossible(date)) return;
    // Stored before the notice goes out, so a listener that asks for the date while handling it
    // gets the new one.
    date_ = date;
    Repaint();
    NMDATETIMECHANGE change{{}, GDT_VALID, Get()};
    Notify(change.nmhdr, DTN_DATETIMECHANGE);
}

// --- keys and mouse ---

bool DateTimePicker::OnKey(WPARAM key) {
    // The focus stays on the picker while the calendar is open, so keys are passed on from here.
    // Enter takes the calendar's date, Escape leaves it, and no key reaches the base class.
    if (calendar_) {
        if (key == VK_RETURN || key == VK_ESCAPE) {
            Close(key == VK_RETURN);
        } else {
            SendMessageW(calendar_, WM_KEYDOWN, key, 0);
        }
        return true;
    }
    switch (key) {
        case VK_LEFT: ChoosePart(part_ - 1); return true;
        case VK_RIGHT: ChoosePart(part_ + 1); return true;
        case VK_UP: StepPart(1); return true;
        case VK_DOWN: StepPart(-1); return true;
        default: return false;
    }
}

// What was typed and is no value goes.
void DateTimePicker::ChoosePart(int part) {
    // Left from the year and right from the day stay where they are.
    part_ = std::clamp(part, int{Year}, lastPart);
    typing_ = false;
    Repaint();
}

// Months and days begin anew behind the last one; a day that the new month lacks becomes its last.
void DateTimePicker::StepPart(int step) {
    typing_ = false;
    if (part_ == Day) {
        const auto count =
            static_cast<int>(static_cast<unsigned>((date_.year() / date_.month() / last).day()));
        // Counts from 0 for the remainder; adding count keeps it from turning negative. In a month
        // of 28 days, stepping down from 1 gives (0 - 1 + 28) % 28 + 1 = 28, and stepping up from
        // 28 gives 56 % 28 + 1 = 1.
        const int number =
            (static_cast<int>(static_cast<unsigned>(date_.day())) - 1 + step + count) % count + 1;
        ChangeAsUser(date_.year() / date_.month() / day(static_cast<unsigned>(number)));
        return;
    }
    // Month arithmetic wraps within the year, so December steps up to January of the same year. A
    // year step from 2024-02-29 to 2023 meets a shorter month and becomes 2023-02-28.
    const year_month month = part_ == Year ? date_.year() / date_.month() + years(step)
                                           : date_.year() / (date_.month() + months(step));
    ChangeAsUser(month / std::min(date_.day(), (month / last).day()));
}

// Each digit counts at once if it makes a possible date. A whole part that does not gives way to the date
// that holds.
void DateTimePicker::TypeDigit(wchar_t digit) {
    if (calendar_) return;
    const auto part = static_cast<std::size_t>(part_);
    // A part that is full or was left starts over with the next digit. With day 29 in May, typing
    // 3 makes day 3 at once and leaves typing_ set; a following 2 makes 32, which fills the part
    // and is refused, so 03 is shown. At most four digits gather, so stoi cannot overflow.
    if (!typing_) typed_.clear();
    typed_ += digit;
    typing_ = typed_.size() < digitsOfPart[part];
    Repaint();
    const int number = std::stoi(typed_);
    const auto unsignedNumber = static_cast<unsigned>(number);
    if (part_ == Year) ChangeAsUser(year(number) / date_.month() / date_.day());
    if (part_ == Month) ChangeAsUser(date_.year() / month(unsignedNumber) / date_.day());
    if (part_ == Day) ChangeAsUser(date_.year() / date_.month() / day(unsignedNumber));
}

void DateTimePicker::Press(int x) {
    SetFocus(window_);
    // The button takes the width of a scroll bar at the right edge.
    if (x >= ClientRect().right - GetSystemMetrics(SM_CXVSCROLL)) {
        Open();
        return;
    }
    // A click on a dash chooses the part behind it, and one beyond the day chooses the day.
    int part = Year;
    while (part < lastPart && x >= PlaceOfPart(part).right) ++part;
    ChoosePart(part);
}

// --- the calendar ---

void DateTimePicker::Open() {
    if (calendar_ || !IsWindowVisible(window_) || !IsWindowEnabled(window_)) return;
    ChoosePart(part_);
    RECT field;
    GetWindowRect(window_, &field);
    const SIZE size = MonthCalendar::PreferredSize();
    // The border takes its share on both sides, so the client area keeps the preferred size.
    const int frame = 2 * GetSystemMetrics(SM_CXBORDER);
    const int height = size.cy + frame;
    calendar_ = CreateWindowExW(WS_EX_NOACTIVATE | WS_EX_TOOLWINDOW, monthCalendarClass, nullptr,
                                WS_POPUP | WS_BORDER, field.left, TopOfOpened(height), size.cx + frame,
                                height, window_, nullptr, nullptr, window_);
    // Font and date are set before the window is shown, so its first picture is right. The capture
    // then brings it clicks outside its area too, while WS_EX_NOACTIVATE leaves the focus here.
    SendMessageW(calendar_, WM_SETFONT, reinterpret_cast<WPARAM>(font_), FALSE);
    SendMessageW(calendar_, MonthCalendar::setDate, 0, reinterpret_cast<LPARAM>(&date_));
    ShowWindow(calendar_, SW_SHOWNOACTIVATE);
    SetCapture(calendar_);
    Repaint();
}

void DateTimePicker::Close(bool takesChoice) {
    // Cleared first, so a nested call, such as one caused by destroying the calendar, returns at
    // once and the closing is reported once. The date must be fetched before the window goes.
    // Without a choice, chosen equals date_ and ChangeAsUser does nothing; otherwise the change is
    // reported before the closing.
    const HWND calendar = std::exchange(calendar_, nullptr);
    if (!calendar) return;
    Date chosen = date_;
    if (takesChoice) SendMessageW(calendar, MonthCalendar::getDate, 0, reinterpret_cast<LPARAM>(&chosen));
    DestroyWindow(calendar);
    Repaint();
    ChangeAsUser(chosen);
    NMHDR header;
    Notify(header, DTN_CLOSEUP);
}

// --- the picture ---

std::wstring DateTimePicker::TextOfPart(int part) const {
    if (typing_ && part == part_) return typed_;
    const SYSTEMTIME time = Get();
    const int numbers[] = {time.wYear, time.wMonth, time.wDay};
    return FormatText(part == Year ? L"%04d" : L"%02d", numbers[part]);
}

// Each part has the room of its digits, whatever is typed into it.
RECT DateTimePicker::PlaceOfPart(int part) const {
    constexpr const wchar_t* before[] = {L"", L"0000-", L"0000-00-"};
    constexpr const wchar_t* upToEnd[] = {L"0000", L"0000-00", L"0000-00-00"};
    // Measures whole beginnings of the text: the month lies between the ends of "0000-" and
    // "0000-00".
    return {margin + Measure(before[part]).cx, 0, margin + Measure(upToEnd[part]).cx, ClientRect().bottom};
}

void DateTimePicker::Paint(HDC dc) {
    const ControlState state = PaintField(dc, calendar_);
    // Kept because the chosen part is drawn in another colour, and the dashes and other parts need
    // this one again.
    const COLORREF textColor = GetTextColor(dc);
    for (int part = Year; part <= lastPart; ++part) {
        RECT place = PlaceOfPart(part);
        const bool isChosen = state.focused && !calendar_ && part == part_;
        if (isChosen) {
            RECT mark = place;
            InflateRect(&mark, 1, -2);
            FillWith(dc, mark, GetSysColor(COLOR_HIGHLIGHT));
        }
        SetTextColor(dc, isChosen ? GetSysColor(COLOR_HIGHLIGHTTEXT) : textColor);
        DrawTextW(dc, TextOfPart(part).c_str(), -1, &place, DT_SINGLELINE | DT_VCENTER | DT_RIGHT);
        if (part == lastPart) break;
        SetTextColor(dc, textColor);
        // The dash fills the gap between this part's digits and the next part's.
        place = {place.right, 0, PlaceOfPart(part + 1).left, place.bottom};
        DrawTextW(dc, L"-", -1, &place, DT_SINGLELINE | DT_VCENTER);
    }
}
