#include "ui/actuatorcontrol/ActuatorControlPage.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "dtm/runtime/Conversions.h"
#include "interfaces/ActuatorParameters.h"
#include "interfaces/UINotifications.h"
#include "platform/window/Timer.h"
#include "ui/actuatorcontrol/ParameterIDAndValueXMLBuilder.h"
#include "ui/framework/model/EditSession.h"

struct ActuatorFeedback {
    LONG parameter;
    std::size_t trend;
    int display;
    int gauge;
    OLE_COLOR color;
};

struct ActuatorRelay {
    int box;
    LONG parameter;
    const wchar_t* helpKey;
};

namespace {

using namespace ActuatorParameter;

constexpr DWORD usualWait = 1000;  // for the end of a command; then the user hears that it takes longer
enum Timer : std::uintptr_t { ReadTimer = 1, DemandTimer = 2, RemoteTimer = 3, WaitTimer = 4 };

constexpr OLE_COLOR torqueColor = 0x2222AC;
constexpr OLE_COLOR positionColor = 0x00FF00;
constexpr OLE_COLOR dimmedColor = 0x005500;
constexpr OLE_COLOR notAvailable = 0;

enum Trend : std::size_t { PositionTrend, TorqueTrend };

constexpr ActuatorFeedback feedbacks[] = {
    {position, PositionTrend, PositionDisplay, PositionGauge, positionColor},
    {torque, TorqueTrend, TorqueDisplay, TorqueGauge, torqueColor},
};

struct Operation {
    int button;
    ULONG command;
};
constexpr Operation operations[] = {
    {StopButton, ActuatorCommand::stop},
    {CloseButton, ActuatorCommand::close},
    {OpenButton, ActuatorCommand::open},
    {EmergencyButton, ActuatorCommand::emergencyShutDown},
    {PartialStrokeButton, ActuatorCommand::partialStroke},
};

constexpr ActuatorRelay relays[] = {
    {Relay1, relayOutput1, L"var_Additional_Control_Flags_DO1_HELP"},
    {Relay2, relayOutput2, L"var_Additional_Control_Flags_DO2_HELP"},
    {Relay3, relayOutput3, L"var_Additional_Control_Flags_DO3_HELP"},
    {Relay4, relayOutput4, L"var_Additional_Control_Flags_DO4_HELP"},
};

struct Caption {
    int id;
    const wchar_t* key;
};
constexpr Caption captions[] = {
    {TorqueGroup, L"ACTUATOR_GROUP_TORQUE_FEEDBACK"},
    {ChartGroup, L"ACTUATOR_GROUP_VISUALIZATION"},
    {PositionGroup, L"ACTUATOR_GROUP_POSITION_FEEDBACK"},
    {OperationGroup, L"ACTUATOR_GROUP_ACTUATOR_CONTROL"},
    {DemandGroup, L"ACTUATOR_GROUP_DEMAND"},
    {RelayGroup, L"ACTUATOR_GROUP_RELAYS"},
    {StopButton, L"ACTUATOR_BTN_STOP"},
    {CloseButton, L"ACTUATOR_BTN_CLOSE"},
    {OpenButton, L"ACTUATOR_BTN_OPEN"},
    {EmergencyButton, L"ACTUATOR_BTN_ESD"},
    {PartialStrokeButton, L"ACTUATOR_BTN_PARTIAL_STROKE"},
    {PositionEnabled, L"ACTUATOR_CHECK_POSITION_ENABLED"},
    {Relay1, L"ACTUATOR_CHECK_DO1"},
    {Relay2, L"ACTUATOR_CHECK_DO2"},
    {Relay3, L"ACTUATOR_CHECK_DO3"},
    {Relay4, L"ACTUATOR_CHECK_DO4"},
};

bool IsChecked(HWND box) {
    return SendMessageW(box, BM_GETCHECK, 0, 0) == BST_CHECKED;
}

void Check(HWND box, bool checked) {
    SendMessageW(box, BM_SETCHECK, checked ? BST_CHECKED : BST_UNCHECKED, 0);
}

}  // namespace

BOOL CActuatorControlPage::ProcessWindowMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam,
                                                LRESULT& result, DWORD map) {
    const MessageRouter route(this, window, message, wParam, lParam, result);
    return route.Message(WM_TIMER, &CActuatorControlPage::OnTimer) ||
           route.Message(WM_HSCROLL, &CActuatorControlPage::OnScroll) ||
           route.CommandCode(BN_CLICKED, &CActuatorControlPage::OnClick) ||
           COnlinePage::ProcessWindowMessage(window, message, wParam, lParam, result, map);
}

// --- the dialog ---

void CActuatorControlPage::OnInitDialog(LPARAM) {
    KeepRoomForDialog();

    chart_.Create(
        m_hWnd, ChartGroup, {20, 20}, 20, {{0, 130}},
        {{L"position_feedback", positionColor, true, 0}, {L"torque_feedback", torqueColor, true, 0}});
    for (const int display : {PositionDisplay, TorqueDisplay, DemandDisplay}) {
        _com_util_CheckError(FindDisplay<IInstrument>(display)->SetSize(68, 28));
    }
    for (const ActuatorFeedback& feedback : feedbacks) Light(feedback, false);  // until its value comes
    for (const int tick : {25, 50, 75}) SendMessageW(GetDlgItem(PositionTrack), TBM_SETTIC, 0, tick);
    SetCaptions();
    for (const ActuatorRelay& relay : relays) AddToolTip(GetDlgItem(relay.box), Translate(relay.helpKey));
}

void CActuatorControlPage::SetCaptions() {
    for (const Caption& caption : captions) {
        SetCaption(caption.id, caption.key);
    }
    chart_.SetChannelTitle(PositionTrend, Translate(L"OBSERVE_PLOTX_POSITION_CHANNEL_TITLE"));
    chart_.SetChannelTitle(TorqueTrend, Translate(L"OBSERVE_PLOTX_TORQUE_CHANNEL_TITLE"));
    chart_.SetTimeAxisTitle(Translate(L"OBSERVE_PLOTX_X_AXIS_TITLE"));
    chart_.SetValueAxisTitle(0, Translate(L"OBSERVE_PLOTX_Y_AXIS_TITLE"));
}

// --- what the DTM tells ---

void CActuatorControlPage::OnActivate() {
    COnlinePage::OnActivate();
    SetTimer(ReadTimer, 1000);
    SetTimer(RemoteTimer, 10000);
    ManageEditSession(dtm_, DataSet::Online, EditSession::Read, std::to_wstring(remoteSelected));
    TakeActuatorType();
    if (HasRelays()) {
        ManageEditSession(dtm_, DataSet::Online, EditSession::Read, std::to_wstring(relays[0].parameter));
    }
    RequestRead(deadband);  // which nobody else reads from the device
}

void CActuatorControlPage::OnDeactivate() {
    COnlinePage::OnDeactivate();
    KillTimer(ReadTimer);
}

LRESULT CActuatorControlPage::OnTimer(UINT, WPARAM timer, LPARAM, BOOL&) {
    Try([&] {
        if (timer == ReadTimer) {
            if (HasTorque(actuatorType_)) RequestRead(torque);
            RequestRead(position);
            PrepareOperation();
            DarkenOldValues();
        } else if (timer == DemandTimer) {
            CheckPositionDemand();
        } else if (timer == RemoteTimer) {
            RequestRead(remoteSelected);
            if (HasRelays()) RequestRead(relays[0].parameter);  // others switch them, too
        } else if (timer == WaitTimer) {
            OnCommandWaits();
        }
    });
    return 0;
}

void CActuatorControlPage::OnUpdateUI(LONG kind, const std::wstring& payload) {
    if (kind == UI_NOTIFY_WRITE_LIST_FAILED || kind == UI_NOTIFY_WRITE_LIST_DONE) {
        if (payload != controller_->GetProgId()) {  // a relay's, or another page's
            if (kind == UI_NOTIFY_WRITE_LIST_FAILED && HasRelays()) RequestRead(relays[0].parameter);
            return;
        }
        EndWaiting();
        commandFailed_ = kind == UI_NOTIFY_WRITE_LIST_FAILED;
        if (commandFailed_) EndPositionDemand();
        ShowState();
    } else if (payload == std::to_wstring(remoteSelected)) {
        knowsSelector_ = true;
        hasOldSelector_ = false;
        RefreshControls();
    } else if (payload == std::to_wstring(actuatorType)) {
        TakeActuatorType();
    } else {
        for (const ActuatorFeedback& feedback : feedbacks) {
            if (payload == std::to_wstring(feedback.parameter)) ShowFeedback(feedback);
        }
        for (const ActuatorRelay& relay : relays) {
            if (payload == std::to_wstring(relay.parameter)) ShowRelay(relay);
        }
    }
}

void CActuatorControlPage::ShowFeedback(const ActuatorFeedback& feedback) {
    const double value = CConversions::to_double(GetValue(feedback.parameter));
    if (feedback.parameter == position) position_ = static_cast<LONG>(value);
    chart_.Add(feedback.trend, value);
    _com_util_CheckError(FindDisplay<ISevenSegmentAnalog>(feedback.display)->SetValue(value));
    _com_util_CheckError(FindDisplay<ILinearGauge>(feedback.gauge)->SetPosition(value));
    Light(feedback, true);
}

void CActuatorControlPage::Light(const ActuatorFeedback& feedback, bool isPresent) {
    _com_util_CheckError(FindDisplay<ISevenSegmentAnalog>(feedback.display)
                             ->SetSegmentColor(isPresent ? feedback.color : notAvailable));
    _com_util_CheckError(FindDisplay<ILinearGauge>(feedback.gauge)->SetActive(isPresent));
}

void CActuatorControlPage::DarkenOldValues() {
    for (const ActuatorFeedback& feedback : feedbacks) {
        if (!IsPresent(feedback.parameter)) Light(feedback, false);
    }
}

void CActuatorControlPage::ShowRelay(const ActuatorRelay& relay) {
    Check(GetDlgItem(relay.box), GetValue(relay.parameter) == L"1");
}

bool CActuatorControlPage::HasRelays() const {
    return HasTorque(actuatorType_) && actuatorType_ != 20;  // which has them hidden
}

void CActuatorControlPage::TakeActuatorType() {
    actuatorType_ = CConversions::to_unsigned(GetValue(actuatorType));
    const bool hasTorque = HasTorque(actuatorType_);
    if (!hasTorque) Light(feedbacks[TorqueTrend], false);
    chart_.ShowChannel(TorqueTrend, hasTorque);
    EnableOperation();
}

// --- what may be operated ---

void CActuatorControlPage::RefreshControls() {
    COnlinePage::RefreshControls();
    const bool isRemote = GetValue(remoteSelected) == L"1";
    const bool isAllowed = controller_->IsEditAllowed();
    if (!isAllowed) hasOldSelector_ = true;
    PrepareOperation();
    canOperate_ = isRemote && isAllowed && !hasOldSelector_;
    isLocal_ = knowsSelector_ && !isRemote;
    if (!canOperate_) {
        EndWaiting();
        EndPositionDemand();
    }
    ShowState();
    EnableOperation();
    DarkenOldValues();
}

// After an outage nothing can be operated before the selector has been read, which may take a while.
void CActuatorControlPage::PrepareOperation() {
    if (!hasOldSelector_ || !controller_->IsEditAllowed()) return;
    if (HasRelays()) RequestRead(relays[0].parameter);  // first, so that the boxes are right by then
    RequestRead(remoteSelected);
}

void CActuatorControlPage::ShowState() {
    SetMessage(isLocal_         ? L"Remote operation not activated."
               : commandFailed_ ? Translate(L"ACTUATOR_COMMAND_FAILED")
               : commandWaits_  ? Translate(L"ACTUATOR_COMMAND_WAITS")
                                : L"");
}

void CActuatorControlPage::EnableOperation() {
    const HWND focus = GetFocus();
    const bool hasFocus = focus == m_hWnd || ::IsChild(m_hWnd, focus);
    for (const Operation& operation : operations) ::EnableWindow(GetDlgItem(operation.button), canOperate_);
    for (const ActuatorRelay& relay : relays)
        ::EnableWindow(GetDlgItem(relay.box), canOperate_ && HasRelays());
    ::EnableWindow(GetDlgItem(PositionEnabled), canOperate_);
    EnableDemand();
    // A key that is meant for Stop must not press the button that closes the page.
    if (hasFocus && !::IsChild(m_hWnd, GetFocus())) ::SetFocus(canOperate_ ? GetDlgItem(StopButton) : m_hWnd);
}

// The bar stays as it is while the actuator drives to its position.
void CActuatorControlPage::EnableDemand() {
    const bool isEnabled = canOperate_ && IsChecked(GetDlgItem(PositionEnabled));
    ::EnableWindow(GetDlgItem(GoToButton), isEnabled);
    ::EnableWindow(GetDlgItem(PositionTrack), isEnabled && !isDriving_);
    if (!isDriving_) SetDemandColor(isEnabled ? positionColor : notAvailable);
}

void CActuatorControlPage::SetDemandColor(OLE_COLOR color) {
    demandColor_ = color;
    _com_util_CheckError(FindDisplay<ISevenSegmentAnalog>(DemandDisplay)->SetSegmentColor(color));
}

// --- what the user does ---

LRESULT CActuatorControlPage::OnClick(WORD, WORD id, HWND, BOOL&) {
    Try([&] {
        if (id == GoToButton) {
            GoToPosition();
        } else if (id == PositionEnabled) {
            EndPositionDemand();  // a valve that has jammed on its way never gets there
        } else if (const auto operation = std::ranges::find(operations, id, &Operation::button);
                   operation != std::end(operations)) {
            SendCommand(operation->command);
            // A command ends the demand of a position.
            Check(GetDlgItem(PositionEnabled), false);
            EndPositionDemand();
        } else if (const auto relay = std::ranges::find(relays, id, &ActuatorRelay::box);
                   relay != std::end(relays)) {
            SwitchRelay(*relay);
        }
    });
    return 0;
}

void CActuatorControlPage::SendCommand(ULONG value, std::optional<LONG> toPosition) {
    lastCommand_ = value;
    commandFailed_ = false;
    EndWaiting();
    ShowState();

    const _bstr_t requester = controller_->GetProgId();
    VARIANT_BOOL done = VARIANT_FALSE;
    _com_util_CheckError(dtm_->CancelParameterWriteRequests(requester.GetBSTR(), VARIANT_FALSE, &done));

    CParameterIDAndValueXMLBuilder list;
    if (toPosition) list.AddParameter(demandedPosition, std::to_wstring(*toPosition));
    list.AddParameter(command, std::to_wstring(value));
    const IEnhancedDTMAccessPtr lists = dtm_;
    _com_util_CheckError(lists->RequestWriteParameterList(DataSet::Online, requester.GetBSTR(),
                                                          _bstr_t(list.GetXml()).GetBSTR(), VARIANT_TRUE));
    SetTimer(WaitTimer, usualWait);
}

// First the user hears that it waits; in the end, that the DTM will not carry it out any more.
void CActuatorControlPage::OnCommandWaits() {
    KillTimer(WaitTimer);
    const bool isLate = std::exchange(commandWaits_, true);
    if (isLate) {
        EndWaiting();
        EndPositionDemand();
        commandFailed_ = true;
    } else if (ActuatorCommand::IsMovement(lastCommand_)) {
        SetTimer(WaitTimer, ActuatorCommand::movementPatience - usualWait);
    }
    ShowState();
}

void CActuatorControlPage::EndWaiting() {
    commandWaits_ = false;
    KillTimer(WaitTimer);
}

// The value goes with its write, since a read may come before that. There is no requester: the next command
// would take it back.
void CActuatorControlPage::SwitchRelay(const ActuatorRelay& relay) {
    CParameterIDAndValueXMLBuilder list;
    list.AddParameter(relay.parameter, IsChecked(GetDlgItem(relay.box)) ? L"1" : L"0");
    const IEnhancedDTMAccessPtr lists = dtm_;
    _com_util_CheckError(lists->RequestWriteParameterList(DataSet::Online, _bstr_t(L"").GetBSTR(),
                                                          _bstr_t(list.GetXml()).GetBSTR(), VARIANT_FALSE));
}

// --- the demanded position ---

LRESULT CActuatorControlPage::OnScroll(UINT, WPARAM wParam, LPARAM trackBar, BOOL& handled) {
    const int code = LOWORD(wParam);
    const HWND bar = GetDlgItem(PositionTrack);
    handled = reinterpret_cast<HWND>(trackBar) == bar && code <= TB_ENDTRACK && code != TB_THUMBTRACK;
    if (handled) {
        demand_ = static_cast<LONG>(SendMessageW(bar, TBM_GETPOS, 0, 0));
        Try([&] {
            _com_util_CheckError(FindDisplay<ISevenSegmentAnalog>(DemandDisplay)->SetValue(demand_));
        });
    }
    return 0;
}

void CActuatorControlPage::GoToPosition() {
    SendCommand(ActuatorCommand::goToPosition, demand_);
    isDriving_ = true;
    SetTimer(DemandTimer, 500);
    EnableDemand();
}

// The display of the demand blinks until the position is reached, within the deadband and a little more.
void CActuatorControlPage::CheckPositionDemand() {
    const double band = CConversions::to_double(GetValue(deadband)) + 5;
    if (demand_ + band < position_ || demand_ - band > position_) {
        SetDemandColor(demandColor_ == positionColor ? dimmedColor : positionColor);
    } else {
        EndPositionDemand();
    }
}

void CActuatorControlPage::EndPositionDemand() {
    isDriving_ = false;
    KillTimer(DemandTimer);
    EnableDemand();
}
