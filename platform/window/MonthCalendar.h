#pragma once

#include <chrono>

#include "platform/window/Control.h"

inline constexpr LPCWSTR monthCalendarClass = L"SysMonthCal32";

// The opened calendar of a date picker, which is its creation parameter. It never has the focus: the date
// picker gives it the mouse's capture and hands it keys.
class MonthCalendar : public Control {
public:
    using Control::Control;

    static constexpr UINT setDate = 0x1002;  // const year_month_day*, which is valid
    static constexpr UINT getDate = 0x1001;  // year_month_day*

    // What it tells its date picker with WM_COMMAND.
    static constexpr WORD clicked = 2;    // on the chosen day
    static constexpr WORD abandoned = 3;  // by a click elsewhere, or the capture is lost

    static SIZE PreferredSize();

    LRESULT OnMessage(UINT message, WPARAM wParam, LPARAM lParam) override;

protected:
    HWND Listener() const override { return picker_; }
    void Paint(HDC dc) override;

private:
    using Date = std::chrono::year_month_day;

    void Choose(std::chrono::sys_days day);
    void ShowOtherMonth(int months);
    bool OnKey(WPARAM key);
    void Press(POINT point);

    std::chrono::sys_days FirstShownDay() const;
    static RECT PlaceOfDay(int cell);

    HWND picker_ = nullptr;
    Date chosen_;
    std::chrono::year_month shown_;
};
