#pragma once

#include "ui/framework/controls/TextControl.h"

// A number as text. Letters and digits too many cannot be typed. Any other text that is no number of the
// parameter's kind, typed or pasted, stands there with its mark and is not sent. With a hexadecimal format
// the DTM still gets a decimal number.
class CFdtNumericControl : public CFdtTextControl {
public:
    CFdtNumericControl(ULONG controlId, IApplicationView* view, IUIController* controller, bool stateToolTips)
        : CFdtTextControl(L"FdtNumericControl", controlId, view, controller, stateToolTips) {}

    void SetValueType(const std::wstring& name);     // "EUInt8"; others change nothing
    void SetEditFormat(const std::wstring& format);  // "%8.3f", "%5d" or "%4X"; others change nothing

protected:
    BOOL ProcessWindowMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam, LRESULT& result,
                              DWORD map) override;
    void ApplyValue(IXMLDOMNode* controlData) override;
    std::optional<std::wstring> Validate() override;
    std::optional<std::wstring> TextToSend() override;

private:
    enum class Kind { None, Unsigned, Signed, Float };
    enum class Format { None, Float, Decimal, Hexadecimal };
    struct ValueType;

    LRESULT OnChar(UINT message, WPARAM character, LPARAM, BOOL& handled);
    bool CheckInput(const std::wstring& text) const;

    Kind numberKind_ = Kind::None;
    Format format_ = Format::None;
    std::size_t lengthLimit_ = 0;  // without a format
    std::size_t wholeDigits_ = 0;  // of the format; 0: any number
    std::size_t fractionDigits_ = 0;
};
