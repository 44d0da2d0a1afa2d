#pragma once

#include <chrono>
#include <string>

#include "platform/system/Clock.h"
#include "platform/window/DropDownField.h"

// The class "SysDateTimePick32": a date as 2009-03-17, whose parts are typed or stepped with the arrows, and
// a calendar to choose from. It always holds a possible date: a part that would make another one is refused.
class DateTimePicker : public DropDownField {
public:
    explicit DateTimePicker(HWND window);

    LRESULT OnMessage(UINT message, WPARAM wParam, LPARAM lParam) override;

protected:
    void Paint(HDC dc) override;

private:
    using Date = std::chrono::year_month_day;
    enum Part { Year, Month, Day };

    bool Set(const SYSTEMTIME& time);
    SYSTEMTIME Get() const;
    void ChangeAsUser(const Date& date);

    bool OnKey(WPARAM key);
    void ChoosePart(int part);
    void StepPart(int step);
    void TypeDigit(wchar_t digit);
    void Press(int x);

    void Open();
    void Close(bool takesChoice);

    std::wstring TextOfPart(int part) const;
    RECT PlaceOfPart(int part) const;

    SYSTEMTIME time_;  // the time of day stays as it was set
    Date date_;
    int part_ = Year;
    std::wstring typed_;       // into the part
    bool typing_ = false;      // it lacks digits, and is shown as it is
    HWND calendar_ = nullptr;  // while it is open
};
