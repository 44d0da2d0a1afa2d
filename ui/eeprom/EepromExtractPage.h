#pragma once

#include <string>

#include "interfaces/Quorvane.h"
#include "ui/framework/views/ApplicationViewBase.h"

class CEepromViewPage;

// Has the DTM copy the actuator's EEPROM into a file that the user names, and then shows it on the view page.
class CEepromExtractPage : public CApplicationViewBase {
public:
    static constexpr LONG viewId = 1;

    CEepromExtractPage(ITalvexActuatorDTMAccess* dtm, CEepromViewPage& viewPage);

    void OnActivate() override;
    void OnUpdateUI(LONG kind, const std::wstring& payload) override;
    void RefreshControls() override;
    void CancelOnClose();  // what runs

private:
    BOOL ProcessWindowMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam, LRESULT& result,
                              DWORD map) override;
    void OnInitDialog(LPARAM) override;
    LRESULT OnClick(WORD, WORD id, HWND, BOOL&);

    void SetCaptions();
    void SetTarget(const std::wstring& path);
    void ShowStatus(const wchar_t* key);
    void UpdateButtons();
    void AskForName();
    void FollowConnection(const std::wstring& state);  // of the DTM; may be empty

    void Browse();
    void Upload();
    void Cancel();
    // The DTM's answer; no when it cannot be asked.
    template <class... Parameters, class... Arguments>
    bool Ask(HRESULT (ITalvexActuatorDTMAccess::*request)(Parameters...), const Arguments&... arguments);

    ITalvexActuatorDTMAccessPtr dtm_;
    CEepromViewPage& viewPage_;
    std::wstring defaultName_;       // as the DTM proposes it; empty until then
    bool isWaitingForName_ = false;  // which the DTM has promised
    std::wstring extracting_;        // the file, until the DTM tells the end; empty: nothing runs
};
