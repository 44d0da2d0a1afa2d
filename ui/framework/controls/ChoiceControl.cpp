#include "ui/framework/controls/ChoiceControl.h"

#include "ui/framework/GlobalUtilities.h"

CChoiceCollection CFdtChoiceControl::ReadChoices(IXMLDOMNode* element) {
    CChoiceCollection choices;
    const IXMLDOMNodeListPtr nodes = element->selectNodes(L".//Choice");
    while (const IXMLDOMNodePtr node = nodes->nextNode()) {
        choices.Add(CChoice(CGlobalUtilities::GetNodeValue(node, L"./@caption"),
                            CGlobalUtilities::GetNodeValue(node, L"./@tag")));
    }
    return choices;
}

void CFdtChoiceControl::Create() {
    CreateRow([this](HWND parent, const RECT& place) {
        return CWindowImpl::Create(
            parent, place, nullptr,
            WS_CHILD | WS_VISIBLE | WS_CLIPSIBLINGS | WS_VSCROLL | WS_TABSTOP | CBS_DROPDOWNLIST,
            WS_EX_CLIENTEDGE);
    });
    SetChoices(CChoiceCollection(choices_));
}

void CFdtChoiceControl::SetChoices(const CChoiceCollection& choices) {
    choices_ = choices;
    SendMessage(CB_RESETCONTENT);
    for (int i = 0; i < choices_.GetCount(); ++i) {
        SendMessage(CB_ADDSTRING, 0, reinterpret_cast<LPARAM>(choices_.GetAt(i).GetCaption().c_str()));
    }
}

void CFdtChoiceControl::ApplyValue(IXMLDOMNode* controlData) {
    if (const IXMLDOMNodePtr list = controlData->selectSingleNode(L".//ChoiceCollection")) {
        const CChoiceCollection choices = ReadChoices(list);
        if (choices != choices_) SetChoices(choices);
    }
    const IXMLDOMNodePtr value = controlData->selectSingleNode(L"./@value");
    Select(value ? choices_.SelectByTag(value->Gettext().str()) : -1);
}

BOOL CFdtChoiceControl::ProcessWindowMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam,
                                             LRESULT& result, DWORD) {
    const MessageRouter route(this, window, message, wParam, lParam, result);
    return route.ReflectedCommandCode(CBN_DROPDOWN, &CFdtChoiceControl::OnDropDown) ||
           route.ReflectedCommandCode(CBN_CLOSEUP, &CFdtChoiceControl::OnCloseUp) ||
           route.Message(WM_MOUSEWHEEL, &CFdtChoiceControl::OnMouseWheel);
}

LRESULT CFdtChoiceControl::OnDropDown(WORD, WORD, HWND, BOOL&) {
    constexpr int rows = 7;
    isOpen_ = true;
    RECT field;
    GetWindowRect(&field);
    const int height = rows * static_cast<int>(SendMessage(CB_GETITEMHEIGHT, static_cast<WPARAM>(-1)));
    SetWindowPos(nullptr, 0, 0, field.right - field.left, height, SWP_NOMOVE | SWP_NOZORDER | SWP_NOACTIVATE);
    return 0;
}

LRESULT CFdtChoiceControl::OnCloseUp(WORD, WORD, HWND, BOOL&) {
    isOpen_ = false;
    return 0;
}

// Over a closed field the wheel scrolls the page, and changes no value of the device.
LRESULT CFdtChoiceControl::OnMouseWheel(UINT message, WPARAM wParam, LPARAM lParam, BOOL& handled) {
    handled = !isOpen_;
    return handled ? DefWindowProcW(m_hWnd, message, wParam, lParam) : 0;
}

bool CFdtChoiceControl::SendChoice() {
    const int index = GetSelection();
    CComboBoxSetEvent event(choices_.GetAt(index), index);
    return SendEvent(event);
}
