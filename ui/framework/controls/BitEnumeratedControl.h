#pragma once

#include "platform/atl/WindowImpl.h"
#include "ui/framework/controls/ControlBase.h"

class CFdtBitEnumeratedControl;

// A bit that has a name.
struct CBitEnumerator {
    std::wstring label;
    std::wstring tooltip;
    ULONG value = 0;  // its mask
};

class CBitEnumeratedCheckBox : public CWindowImpl<CBitEnumeratedCheckBox> {
public:
    static constexpr CWndClassInfo classInfo{.superclass = L"BUTTON"};

    CBitEnumeratedCheckBox(CFdtBitEnumeratedControl* owner, ULONG bit) : owner_(owner), bit_(bit) {}

    void Show(ULONG value);  // ticked when the value has all its bits

private:
    BOOL ProcessWindowMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam, LRESULT& result,
                              DWORD map) override;
    LRESULT OnClick(WORD code, WORD id, HWND control, BOOL& handled);

    CFdtBitEnumeratedControl* const owner_;
    const ULONG bit_;
};

// A value whose bits have names: a column of check boxes. Each click sends the new value.
class CFdtBitEnumeratedControl : public CFdtControlBase {
public:
    CFdtBitEnumeratedControl(ULONG controlId, IApplicationView* view, IUIController* controller,
                             bool stateToolTips)
        : CFdtControlBase(L"FdtBitEnumeratedControl", controlId, view, controller, stateToolTips) {}

    // Of the "BitEnumerator" elements below an element of the layout.
    static std::vector<CBitEnumerator> ReadBits(IXMLDOMNode* element);

    void SetBitEnumerators(std::vector<CBitEnumerator> bits) { bits_ = std::move(bits); }  // before Create
    void Create() override;
    SIZE GetSize() override;

    void SetBit(ULONG bit, bool set);  // by the user; afterwards the control may have ended

private:
    void ApplyValue(IXMLDOMNode* controlData) override;
    void ApplyEditable(bool editable) override;
    std::optional<std::wstring> Validate() override;

    std::vector<CBitEnumerator> bits_;
    std::vector<std::unique_ptr<CBitEnumeratedCheckBox>> boxes_;
    ULONG value_ = 0;
};
