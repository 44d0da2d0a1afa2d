#include "ui/framework/controls/TextControl.h"

#include <algorithm>
#include <utility>

#include "dtm/runtime/Conversions.h"
#include "platform/window/EditMessages.h"
#include "ui/framework/GlobalUtilities.h"

void CFdtTextControl::Create() {
    if (fitToLimit_ && textLimit_ > 0) {
        constexpr int margins = 6;
        const int letter = MeasureText(L"W", GetStockObject(DEFAULT_GUI_FONT)).cx;
        kind_.controlWidth = std::max(kind_.controlWidth, textLimit_ * letter + margins);
    }
    CreateRow([this](HWND parent, const RECT& place) {
        return CWindowImpl::Create(parent, place, nullptr,
                                   WS_CHILD | WS_VISIBLE | WS_CLIPSIBLINGS | WS_TABSTOP | ES_AUTOHSCROLL,
                                   WS_EX_CLIENTEDGE);
    });
    SetTextLimit(textLimit_);
}

BOOL CFdtTextControl::ProcessWindowMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam,
                                           LRESULT& result, DWORD map) {
    const MessageRouter route(this, window, message, wParam, lParam, result);
    return route.Message(WM_KEYUP, &CFdtTextControl::OnKeyUp) ||
           route.Message(WM_KILLFOCUS, &CFdtTextControl::OnKillFocus) ||
           route.ReflectedCommandCode(EN_CHANGE, &CFdtTextControl::OnTextChanged) ||
           CEditCommands::ProcessWindowMessage(window, message, wParam, lParam, result, map);
}

LRESULT CFdtTextControl::OnKeyUp(UINT, WPARAM key, LPARAM, BOOL& handled) {
    handled = key == VK_RETURN;
    if (!handled) return 0;
    if (refusal_) SendMessage(EM_SETMODIFY, TRUE);  // its reason may have gone
    SendValue();
    return 0;
}

LRESULT CFdtTextControl::OnKillFocus(UINT, WPARAM, LPARAM, BOOL& handled) {
    handled = FALSE;
    SendValue();
    return 0;
}

LRESULT CFdtTextControl::OnTextChanged(WORD, WORD, HWND, BOOL&) {
    if (!AreEventsBlocked()) UpdateState();
    return 0;
}

// --- a ControlData ---

void CFdtTextControl::ApplyValue(IXMLDOMNode* controlData) {
    // Somebody may be typing while the page is refreshed for another reason.
    const bool isBeingTyped = GetFocus() == m_hWnd && SendMessage(EM_GETMODIFY);
    const IXMLDOMNodePtr value = controlData->selectSingleNode(L"./@value");
    if (value) {
        const std::wstring text = value->Gettext().str();
        if (std::exchange(stored_, text) != text) refusal_.reset();
        if (!isBeingTyped && refusal_) SetSemanticError(*refusal_);  // the text stands
        if (!isBeingTyped && !refusal_) ShowStored();
    }
    if (const IXMLDOMNodePtr limit = controlData->selectSingleNode(L"./@stringLength")) {
        SetTextLimit(CConversions::to_int(limit->Gettext().str()));
    }
}

void CFdtTextControl::SetTextLimit(int limit) {
    if (limit < 0) return;
    textLimit_ = limit;
    if (!IsWindow()) return;
    SendMessage(EM_LIMITTEXT, static_cast<WPARAM>(limit));
    const std::wstring text = GetWindowText();
    if (text.size() <= static_cast<std::size_t>(limit)) return;
    SetWindowText(text.substr(0, static_cast<std::size_t>(limit)).c_str());
    SendMessage(EM_SETSEL, static_cast<WPARAM>(limit), limit);
    SendMessage(EM_SCROLLCARET);
}

void CFdtTextControl::ShowStored() {
    if (stored_ != GetWindowText()) SetWindowText(stored_.c_str());  // else the caret stays where it is
    SendMessage(EM_SETMODIFY, FALSE);
}

// What is typed can no longer be sent when the right to edit has gone.
void CFdtTextControl::ApplyEditable(bool editable) {
    SendMessage(EM_SETREADONLY, !editable);
    if (editable || !HasInput()) return;
    refusal_.reset();
    ClearSemanticError();
    ShowStored();
    UpdateState();
}

// --- what the user types ---

std::optional<std::wstring> CFdtTextControl::Validate() {
    return Check(GetWindowText().c_str());
}

bool CFdtTextControl::HasInput() const {
    return refusal_ || SendMessage(EM_GETMODIFY);
}

void CFdtTextControl::SendValue() {
    if (!controller_ || AreEventsBlocked() || !SendMessage(EM_GETMODIFY)) return;
    const std::wstring typed = GetWindowText();
    const std::optional<std::wstring> text = TextToSend();
    if (!text) {  // marked as not valid, and the user goes on with it
        refusal_ = Validate().value_or(L"");
        return;
    }
    DWORD selectionStart = 0;
    DWORD selectionEnd = 0;
    SendMessage(EM_GETSEL, reinterpret_cast<WPARAM>(&selectionStart),
                reinterpret_cast<LPARAM>(&selectionEnd));
    SendMessage(EM_SETMODIFY, FALSE);  // before anything can come back here
    refusal_.reset();

    const std::optional<std::wstring> invalid = Validate();
    CTextDataSetEvent event(*text, !invalid);
    if (!SendEvent(event)) return;
    if (!invalid && !event.failed) return;
    refusal_ = invalid.value_or(event.message);
    RestoreText(typed, selectionStart, selectionEnd);
}

// An edit model that refreshes its page in the event has put the stored value in the text's place.
void CFdtTextControl::RestoreText(const std::wstring& text, DWORD selectionStart, DWORD selectionEnd) {
    const CBlockEvents block = BlockEvents();
    if (GetWindowText() != text) {
        SetWindowText(text.c_str());
        SendMessage(EM_SETSEL, selectionStart, static_cast<LPARAM>(selectionEnd));
    }
    UpdateState();
}
