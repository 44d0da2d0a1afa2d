#pragma once

#include <string>

#include "interfaces/PlendorSatellite.h"
#include "ui/framework/displays/TrendChart.h"
#include "ui/framework/views/ApplicationViewBase.h"
#include "ui/observe/ObserveValues.h"

// The live state of the actuator: numbers and their traces, lamps for its inputs and outputs, and toggles for
// its flags. While it is shown it has the device read every five seconds, and shows what the DTM then tells.
class CObservePage : public CApplicationViewBase {
public:
    explicit CObservePage(IParameterAccess* dtm) : CApplicationViewBase(observeDialog), dtm_(dtm) {}

    void OnActivate() override;
    void OnDeactivate() override;
    void OnUpdateUI(LONG kind, const std::wstring& payload) override;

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
    void SetCaptions();
    std::wstring Translate(const std::wstring& key) const;

    bool HasTorque() const;
    void RequestRead(LONG parameter);
    void RequestValues();
    Description ReadDescription(LONG parameter);
    void UpdateValue(LONG parameter);
    void ShowNumber(const ObserveValue& value, const Description& description);
    void EnableTexts(LONG parameter, bool enable);
    void ShowTrend(LONG parameter, bool available);  // in its colour, or as one that the actuator has not

    template <class Interface>
    _com_ptr_t<Interface> FindDisplay(int id) const;  // null for one that is missing

    IParameterAccessPtr dtm_;
    CTrendChart chart_;
    ULONG actuatorType_ = 0;
};
