#pragma once

#include "platform/atl/EditCommands.h"
#include "platform/atl/WindowImpl.h"
#include "ui/framework/controls/ControlBase.h"

// A parameter as text. It sends what the user has typed on Return and when it loses the focus, once; until
// then no ControlData takes its place. What is not valid is marked while it is typed, and stays in the field
// with its mark when it has been refused, until the DTM has another value or nobody may edit any more.
class CFdtTextControl : public CWindowImpl<CFdtTextControl>, public CFdtControlBase, protected CEditCommands {
public:
    static constexpr CWndClassInfo classInfo{.superclass = L"EDIT"};

    CFdtTextControl(ULONG controlId, IApplicationView* view, IUIController* controller, bool stateToolTips)
        : CFdtTextControl(L"FdtTextControl", controlId, view, controller, stateToolTips) {}

    void Create() override;

    // The most characters; a longer text is cut. Negative: changes nothing.
    void SetTextLimit(int limit);
    // Before Create: makes the field as wide as the longest text.
    void SetFitToLimit(bool fit) { fitToLimit_ = fit; }

protected:
    CFdtTextControl(LPCWSTR typeName, ULONG controlId, IApplicationView* view, IUIController* controller,
                    bool stateToolTips)
        : CFdtControlBase(typeName, controlId, view, controller, stateToolTips) {}

    BOOL ProcessWindowMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam, LRESULT& result,
                              DWORD map) override;
    void ApplyValue(IXMLDOMNode* controlData) override;
    void ApplyEditable(bool editable) override;
    std::optional<std::wstring> Validate() override;
    bool HasInput() const override;
    // The text as the DTM reads it; nothing when it has no such form, and is not sent.
    virtual std::optional<std::wstring> TextToSend() { return GetWindowText(); }

private:
    LRESULT OnKeyUp(UINT message, WPARAM key, LPARAM, BOOL& handled);
    LRESULT OnKillFocus(UINT message, WPARAM, LPARAM, BOOL& handled);
    LRESULT OnTextChanged(WORD code, WORD id, HWND control, BOOL& handled);

    void ShowStored();
    void SendValue();  // afterwards the control may have ended
    void RestoreText(const std::wstring& text, DWORD selectionStart, DWORD selectionEnd);

    std::wstring stored_;                  // the DTM's value
    std::optional<std::wstring> refusal_;  // why it has not taken the text that stands there
    int textLimit_ = -1;
    bool fitToLimit_ = false;
};
