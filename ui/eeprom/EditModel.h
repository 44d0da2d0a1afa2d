#pragma once

#include "ui/framework/model/OnlineEditModel.h"

// Opens for one of two functions: to extract the actuator's EEPROM into a file, which is then shown, or to
// show such a file only. Neither needs the device checked before.
class CEditModel : public COnlineEditModel {
public:
    // Under which the control registers for a function call. The DTM tells the extraction's end to one only.
    static const wchar_t* GetControlId(const std::wstring& functionCall);

    void Start() override;
    bool CanClose() override;

private:
    std::wstring GetBuiltInLayout() const override;
    void ShowFirstPage() override;
    bool IsOnlineState(const std::wstring& state) const override;
    bool OnAction(CActionEvent& event) override;

    bool IsExtraction() const;
};
