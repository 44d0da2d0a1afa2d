#pragma once

#include <string>

#include "interfaces/Quorvane.h"
#include "ui/framework/views/ApplicationViewBase.h"

// For the dialogs in which the user names a file with an EEPROM's content.
inline constexpr wchar_t eepromFiles[] = L"UCF File (*.ucf)\0*.ucf\0All Files (*.*)\0*.*\0";

// Shows such a file as the DTM reads it.
class CEepromViewPage : public CApplicationViewBase {
public:
    static constexpr LONG viewId = 2;

    CEepromViewPage(ITalvexActuatorDTMAccess* dtm, bool hasBackButton);  // to the extract page

    void SetFileName(const std::wstring& path);  // which the next activation shows
    void OnActivate() override;

private:
    BOOL ProcessWindowMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam, LRESULT& result,
                              DWORD map) override;
    void OnInitDialog(LPARAM) override;
    LRESULT OnShowFile(UINT, WPARAM, LPARAM, BOOL&);
    LRESULT OnClick(WORD, WORD id, HWND, BOOL&);

    void Browse();
    void ShowFile();
    std::wstring ReadFile(const std::wstring& path) const;

    ITalvexActuatorDTMAccessPtr dtm_;
    const bool hasBackButton_;
};
