#pragma once

#include <optional>
#include <string>

#include "ui/actuatorcontrol/ControlTemplate.h"
#include "ui/framework/displays/TrendChart.h"
#include "ui/framework/model/OnlinePage.h"

struct ActuatorFeedback;  // a measured value, and what shows it
struct ActuatorRelay;     // an output and its check box

// Operates the actuator: opens, closes and stops it, drives it to a position and switches its relay outputs,
// as long as it stands on remote operation and the user may edit. Position and torque are read each second.
class CActuatorControlPage : public COnlinePage {
public:
    explicit CActuatorControlPage(IParameterAccess* dtm) : COnlinePage(controlDialog, dtm) {}

    void OnActivate() override;
    void OnDeactivate() override;
    void OnUpdateUI(LONG kind, const std::wstring& payload) override;
    void RefreshControls() override;  // opens or closes the page for operation

private:
    BOOL ProcessWindowMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam, LRESULT& result,
                              DWORD map) override;
    void OnInitDialog(LPARAM) override;
    LRESULT OnTimer(UINT, WPARAM timer, LPARAM, BOOL&);
    LRESULT OnScroll(UINT, WPARAM wParam, LPARAM trackBar, BOOL& handled);
    LRESULT OnClick(WORD, WORD id, HWND, BOOL&);

    void SetCaptions();
    void ShowState();

    void TakeActuatorType();
    bool HasRelays() const;
    void ShowFeedback(const ActuatorFeedback& feedback);
    void Light(const ActuatorFeedback& feedback, bool isPresent);
    void DarkenOldValues();
    void ShowRelay(const ActuatorRelay& relay);
    void PrepareOperation();
    void EnableOperation();
    void EnableDemand();
    void SetDemandColor(OLE_COLOR color);

    // At the front of the DTM's queue. A movement that this page wanted before, and that still waits, is
    // dropped: only the last one counts.
    void SendCommand(ULONG value, std::optional<LONG> toPosition = {});
    void OnCommandWaits();
    void EndWaiting();
    void SwitchRelay(const ActuatorRelay& relay);
    void GoToPosition();
    void CheckPositionDemand();
    void EndPositionDemand();

    CTrendChart chart_;

    bool canOperate_ = false;      // on remote, by a user who may edit
    bool knowsSelector_ = false;   // an upload may keep its first read waiting
    bool hasOldSelector_ = false;  // read before the connection was lost
    bool isLocal_ = false;         // the actuator is known not to stand on remote
    bool commandFailed_ = false;   // the last one, until the next
    bool commandWaits_ = false;    // for a second already, behind what the DTM does for somebody else
    ULONG lastCommand_ = 0;
    ULONG actuatorType_ = 0;
    LONG position_ = 0;  // the last one read, without its fraction
    LONG demand_ = 0;
    bool isDriving_ = false;  // to the demanded position
    OLE_COLOR demandColor_ = 0;
};
