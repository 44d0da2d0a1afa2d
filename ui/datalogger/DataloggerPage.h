#pragma once

#include <string>

#include "ui/datalogger/TorqueRecord.h"
#include "ui/framework/model/ParameterDescriptionFactory.h"
#include "ui/framework/views/ApplicationViewBase.h"

struct TorqueDirection;

// The torque that the actuator is set to and has measured on its way, and how often it has started. The user
// clears what the actuator has recorded, and saves it to a file.
class CDataloggerPage : public CApplicationViewBase {
public:
    explicit CDataloggerPage(IParameterAccess* dtm);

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
    std::wstring Translate(const wchar_t* key) const;
    template <class Interface>
    _com_ptr_t<Interface> FindDisplay(int id) const;
    void Enable(int id, bool enabled) { ::EnableWindow(GetDlgItem(id), enabled); }
    void EnableSaving();
    // Tells the user what goes wrong in the work.
    template <class Work>
    void Try(const Work& work);
    void SetMessage(const std::wstring& text);

    std::wstring GetValue(LONG parameter);  // as the DTM has it now
    void RequestRead(LONG parameter);
    void RequestValues();
    void OnValueChanged(LONG parameter);
    void ShowValue(const TorqueDirection& direction, LONG parameter);
    void ShowText(int id, const std::wstring& value);

    bool SetFlag(LONG parameter);  // has the actuator clear something; false when it will not
    void SaveTorqueRecord();

    IParameterAccessPtr dtm_;
    CParameterDescriptionFactory descriptions_;
    CTorqueRecord record_;  // of the values that are shown
    std::wstring message_;  // of this page in the status bar
};
