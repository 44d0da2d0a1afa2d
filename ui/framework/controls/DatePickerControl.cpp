#include "ui/framework/controls/DatePickerControl.h"

#include <cwchar>
#include <stdexcept>

#include "platform/system/FormatText.h"

void CFdtDatePickerControl::Create() {
    CreateRow([this](HWND parent, const RECT& place) {
        return CWindowImpl::Create(parent, place, nullptr,
                                   WS_CHILD | WS_VISIBLE | WS_CLIPSIBLINGS | WS_TABSTOP, WS_EX_CLIENTEDGE);
    });
    keptDate_ = GetDateText();
}

BOOL CFdtDatePickerControl::ProcessWindowMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam,
                                                 LRESULT& result, DWORD) {
    const MessageRouter route(this, window, message, wParam, lParam, result);
    return route.Message(WM_KEYUP, &CFdtDatePickerControl::OnKeyUp) ||
           route.Message(WM_KILLFOCUS, &CFdtDatePickerControl::OnKillFocus) ||
           route.ReflectedNotifyCode(DTN_CLOSEUP, &CFdtDatePickerControl::OnCloseUp);
}

// A text that is no date shows today, with the error's mark.
void CFdtDatePickerControl::ApplyValue(IXMLDOMNode* controlData) {
    bool isDate = true;
    if (const IXMLDOMNodePtr value = controlData->selectSingleNode(L"./@value")) {
        SYSTEMTIME date;
        GetSystemTime(&date);
        const SYSTEMTIME today = date;
        unsigned year = 0;
        unsigned month = 0;
        unsigned day = 0;
        isDate = std::swscanf(value->Gettext().str().c_str(), L"%4u-%2u-%2u", &year, &month, &day) == 3;
        if (isDate) {
            date.wYear = static_cast<WORD>(year);
            date.wMonth = static_cast<WORD>(month);
            date.wDay = static_cast<WORD>(day);
            isDate = SendMessage(DTM_SETSYSTEMTIME, GDT_VALID, reinterpret_cast<LPARAM>(&date)) != 0;
        }
        if (!isDate) SendMessage(DTM_SETSYSTEMTIME, GDT_VALID, reinterpret_cast<LPARAM>(&today));
    }
    keptDate_ = GetDateText();
    if (!isDate) throw std::runtime_error("Input format is not valid");
}

std::wstring CFdtDatePickerControl::GetDateText() const {
    SYSTEMTIME date;
    SendMessage(DTM_GETSYSTEMTIME, 0, reinterpret_cast<LPARAM>(&date));
    return FormatText(L"%04d-%02d-%02d", date.wYear, date.wMonth, date.wDay);
}

// --- the user's date ---

LRESULT CFdtDatePickerControl::OnKeyUp(UINT, WPARAM key, LPARAM, BOOL& handled) {
    handled = key == VK_RETURN;
    if (handled) SendDate();
    return 0;
}

LRESULT CFdtDatePickerControl::OnKillFocus(UINT, WPARAM, LPARAM, BOOL& handled) {
    handled = FALSE;
    SendDate();
    return 0;
}

LRESULT CFdtDatePickerControl::OnCloseUp(int, NMHDR*, BOOL&) {
    SendDate();
    return 0;
}

void CFdtDatePickerControl::SendDate() {
    const std::wstring date = GetDateText();
    if (!controller_ || AreEventsBlocked() || date == keptDate_) return;
    UpdateState();
    if (Validate()) return;
    CGenericSetEvent event(date, true);
    static_cast<void>(SendEvent(event));
}
