#pragma once

#include <string>

#include "ui/datalogger/DataloggerTemplate.h"
#include "ui/datalogger/TorqueRecord.h"
#include "ui/framework/model/OnlinePage.h"

// The torque that the actuator is set to and has measured on its way, and how often it has started. The user
// clears what the actuator has recorded, and saves it to a file.
class CDataloggerPage : public COnlinePage {
public:
    explicit CDataloggerPage(IParameterAccess* dtm) : COnlinePage(dataloggerDialog, dtm) {}

    void OnActivate() override;
    void OnDeactivate() override;
    void OnUpdateUI(LONG kind, const std::wstring& payload) override;
    void RefreshControls() override;

    void StartReading();

private:
    BOOL ProcessWindowMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam, LRESULT& result,
                              DWORD map) override;
    void OnInitDialog(LPARAM) override;
    LRESULT OnTimer(UINT, WPARAM, LPARAM, BOOL&);
    LRESULT OnClick(WORD, WORD id, HWND, BOOL&);

    void SetCaptions();
    void Enable(int id, bool enabled) { ::EnableWindow(GetDlgItem(id), enabled); }
    void EnableSaving();
    void ForgetValues();

    void RequestValues();
    void OnValueChanged(LONG parameter);
    void ShowValue(const TorqueDirection& direction, LONG parameter);
    void ShowText(int id, const std::wstring& value);

    void SaveTorqueRecord();

    CTorqueRecord record_;  // of the values that are shown
};
