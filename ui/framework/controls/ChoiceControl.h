#pragma once

#include "platform/atl/WindowImpl.h"
#include "platform/window/ComboBoxMessages.h"
#include "ui/framework/ChoiceCollection.h"
#include "ui/framework/controls/ControlBase.h"

// The base of the controls that let the user choose one value of a list.
class CFdtChoiceControl : public CWindowImpl<CFdtChoiceControl>, public CFdtControlBase {
public:
    static constexpr CWndClassInfo classInfo{.superclass = L"COMBOBOX"};

    // Of the "Choice" elements below an element of the layout or a ControlData.
    static CChoiceCollection ReadChoices(IXMLDOMNode* element);

    void Create() override;
    void SetChoices(const CChoiceCollection& choices);

protected:
    using CFdtControlBase::CFdtControlBase;

    BOOL ProcessWindowMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam, LRESULT& result,
                              DWORD map) override;
    void ApplyValue(IXMLDOMNode* controlData) override;

    int GetSelection() const { return static_cast<int>(SendMessage(CB_GETCURSEL)); }
    void Select(int index) { SendMessage(CB_SETCURSEL, static_cast<WPARAM>(index)); }
    // False when the control has ended.
    [[nodiscard]] bool SendChoice();

private:
    LRESULT OnDropDown(WORD code, WORD id, HWND control, BOOL& handled);
    LRESULT OnCloseUp(WORD code, WORD id, HWND control, BOOL& handled);
    LRESULT OnMouseWheel(UINT message, WPARAM wParam, LPARAM lParam, BOOL& handled);

    CChoiceCollection choices_;
    bool isOpen_ = false;
};
