#pragma once

#include <string>

#include "ui/framework/displays/TrendChart.h"
#include "ui/framework/model/OnlinePage.h"
#include "ui/observe/ObserveValues.h"

// The live state of the actuator: numbers and their traces, lamps for its inputs and outputs, and toggles for
// its flags. While it is shown it has the device read every five seconds, and shows what the DTM then tells.
class CObservePage : public COnlinePage {
public:
    explicit CObservePage(IParameterAccess* dtm) : COnlinePage(observeDialog, dtm) {}

    void OnActivate() override;
    void OnDeactivate() override;
    void OnUpdateUI(LONG kind, const std::wstring& payload) override;
    void RefreshControls() override;

    void StartObserving();
    void StopObserving();

private:
    struct Description {
        std::wstring value;
        std::wstring unit;
        bool visible = true;
    };

    BOOL ProcessWindowMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam, LRESULT& result,
                              DWORD map) override;
    void OnInitDialog(LPARAM) override;

    void SetUpDisplay(const ObserveValue& value);
    void HideValue(const ObserveValue& value);
    void HideOldValues();
    void SetCaptions();

    void RequestValues();
    Description ReadDescription(LONG parameter);
    void UpdateValue(LONG parameter);
    void ShowNumber(const ObserveValue& value, const Description& description);
    void EnableTexts(LONG parameter, bool enable);
    void ShowTrend(LONG parameter, bool available);  // in its colour, or as one that the actuator has not

    CTrendChart chart_;
    ULONG actuatorType_ = 0;  // until the device has told it
};
