#include "ui/datalogger/DataloggerPage.h"

#include <iterator>

#include "dtm/runtime/Conversions.h"
#include "interfaces/ActuatorParameters.h"
#include "interfaces/Instruments.h"
#include "interfaces/UINotifications.h"
#include "platform/atl/FileDialog.h"
#include "platform/system/File.h"
#include "platform/system/FormatText.h"
#include "platform/window/ButtonMessages.h"
#include "platform/window/Timer.h"
#include "ui/framework/GlobalUtilities.h"

namespace {

using namespace ActuatorParameter;

constexpr std::uintptr_t readTimer = 2;
constexpr DWORD readInterval = 15000;

constexpr LONG ratedTorque = 100;  // percent

void Check(HWND box, bool checked) {
    SendMessageW(box, BM_SETCHECK, checked ? BST_CHECKED : BST_UNCHECKED, 0);
}

}  // namespace

BOOL CDataloggerPage::ProcessWindowMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam,
                                           LRESULT& result, DWORD map) {
    const MessageRouter route(this, window, message, wParam, lParam, result);
    return route.Message(WM_TIMER, &CDataloggerPage::OnTimer) ||
           route.CommandCode(BN_CLICKED, &CDataloggerPage::OnClick) ||
           COnlinePage::ProcessWindowMessage(window, message, wParam, lParam, result, map);
}

// --- the dialog ---

void CDataloggerPage::OnInitDialog(LPARAM) {
    KeepRoomForDialog();

    for (const TorqueDirection& direction : torqueDirections) {
        // 11 bars of six parts and ten gaps of one.
        const auto display = FindDisplay<ISpectrumDisplay>(direction.measuredDisplay);
        LONG width = 0, height = 0;
        _com_util_CheckError(display->GetSize(&width, &height));
        _com_util_CheckError(display->SetBarWidth(width / 76 * 6));
        _com_util_CheckError(display->SetBarSpacing(width / 76));
    }
    SetCaptions();
}

void CDataloggerPage::SetCaptions() {
    for (const Caption& caption : GetDataloggerCaptions()) {
        SetCaption(caption.id, caption.key);
    }
}

// Nothing of the actuator is cleared while it may not be edited; its next values enable the buttons again.
void CDataloggerPage::RefreshControls() {
    COnlinePage::RefreshControls();
    if (controller_->IsEditAllowed()) return;
    for (const TorqueDirection& direction : torqueDirections) Enable(direction.clearButton.id, false);
    Enable(clearLogButton.id, false);
}

// The next values may be another actuator's. What was known of this one is grey, and gone from the displays.
void CDataloggerPage::ForgetValues() {
    record_ = {};
    EnableSaving();
    for (const TorqueDirection& direction : torqueDirections) {
        const auto display = FindDisplay<ISpectrumDisplay>(direction.measuredDisplay);
        for (std::size_t i = 0; i < direction.measuredTexts.size(); ++i) {
            _com_util_CheckError(display->SetBarValue(static_cast<LONG>(i), 0));
            Enable(direction.measuredTexts[i], false);
        }
        _com_util_CheckError(FindDisplay<ILinearGauge>(direction.settingGauge)->SetPosition(0));
        Enable(direction.settingText, false);
        Enable(direction.countsText, false);
    }
}

void CDataloggerPage::EnableSaving() {
    const bool isKnown = !record_.opening.setting.empty();
    Enable(saveButton.id, isKnown && controller_->IsPrivateDialogEnabled() && controller_->IsEditAllowed());
}

// --- reading ---

void CDataloggerPage::OnActivate() {
    SetTimer(readTimer, readInterval);
    COnlinePage::OnActivate();
}

void CDataloggerPage::OnDeactivate() {
    COnlinePage::OnDeactivate();
    KillTimer(readTimer);
}

void CDataloggerPage::StartReading() {
    RequestRead(actuatorType);
    RequestValues();
}

LRESULT CDataloggerPage::OnTimer(UINT, WPARAM, LPARAM, BOOL&) {
    Try([this] { RequestValues(); });
    return 0;
}

void CDataloggerPage::RequestValues() {
    for (const TorqueDirection& direction : torqueDirections) {
        for (std::size_t i = 0; i < direction.measuredTexts.size(); ++i) {
            RequestRead(direction.measured + static_cast<LONG>(i));
        }
        for (const LONG parameter : {direction.profiling, direction.setting, direction.counts}) {
            RequestRead(parameter);
        }
    }
}

void CDataloggerPage::OnUpdateUI(LONG kind, const std::wstring& payload) {
    if (kind == UI_NOTIFY_VALUE_STORED) {
        OnValueChanged(CConversions::to_long(payload));
    } else if (const auto info = kind == UI_NOTIFY_DTMINFO ? CGlobalUtilities::LoadXml(payload) : nullptr) {
        if (CGlobalUtilities::GetNodeValue(info, L"//@languageChanged") == L"1") SetCaptions();
        if (!CGlobalUtilities::GetNodeValue(info, L"//@isPrivateDialogEnabled").empty()) EnableSaving();
        const std::wstring state = CGlobalUtilities::GetNodeValue(info, L"//@state");
        if (!state.empty() && state != L"Online") ForgetValues();
    }
}

void CDataloggerPage::OnValueChanged(LONG parameter) {
    for (const TorqueDirection& direction : torqueDirections) ShowValue(direction, parameter);
    if (parameter == openTorqueSet) {
        const LONG setting = static_cast<LONG>(CConversions::to_double(record_.opening.setting));
        Check(GetDlgItem(boostBox.id), setting > ratedTorque);
        Enable(clearLogButton.id, controller_->IsEditAllowed());
        EnableSaving();
    } else if (parameter == actuatorType && GetValue(actuatorType) == L"0") {
        SetMessage(Translate(L"DATALOGGER_UNKNOWN_ACTUATOR_TYPE"));
    }
}

// A value that is no number leaves everything as it was.
void CDataloggerPage::ShowValue(const TorqueDirection& direction, LONG parameter) {
    CTorqueRecord::Direction& record = record_.*direction.record;
    const LONG bar = parameter - direction.measured;
    if (bar >= 0 && bar < std::ssize(direction.measuredTexts)) {
        const std::wstring value = GetValue(parameter);
        const auto display = FindDisplay<ISpectrumDisplay>(direction.measuredDisplay);
        _com_util_CheckError(display->SetBarValue(bar, CConversions::to_double(value)));
        const auto index = static_cast<std::size_t>(bar);
        ShowText(direction.measuredTexts[index], value);
        record.measured[index] = value;
    } else if (parameter == direction.profiling) {
        Check(GetDlgItem(direction.profilingBox), CConversions::to_long(GetValue(parameter)) != 0);
    } else if (parameter == direction.setting) {
        const std::wstring value = GetValue(parameter);
        const auto gauge = FindDisplay<ILinearGauge>(direction.settingGauge);
        _com_util_CheckError(gauge->SetPosition(CConversions::to_double(value)));
        ShowText(direction.settingText, value);
        record.setting = value;
    } else if (parameter == direction.counts) {
        const std::wstring value = GetValue(parameter);
        ShowText(direction.countsText, value);
        Enable(direction.clearButton.id, controller_->IsEditAllowed());
        record.contactorCounts = value;
    }
}

void CDataloggerPage::ShowText(int id, const std::wstring& value) {
    CWindow(GetDlgItem(id)).SetWindowText(value.c_str());
    Enable(id, true);
}

// --- what the user does ---

LRESULT CDataloggerPage::OnClick(WORD, WORD id, HWND, BOOL&) {
    Try([&] {
        SetMessage({});
        if (id == saveButton.id) SaveTorqueRecord();
        if (id == clearLogButton.id) WriteValue(clearLog, L"1");
        for (const TorqueDirection& direction : torqueDirections) {
            if (id == direction.clearButton.id && WriteValue(direction.clearCounts, L"1"))
                RequestRead(direction.counts);
        }
    });
    return 0;
}

void CDataloggerPage::SaveTorqueRecord() {
    if (!controller_->IsPrivateDialogEnabled()) return;
    const CTorqueRecord record = record_;  // which may be gone when the user has answered
    SYSTEMTIME now;
    GetSystemTime(&now);
    const std::wstring name = FormatDate(L"Actuator Torque %Y %b %d %I-%M-%S %p", now);
    const std::wstring folder = GetApplicationDataFolder() + L"\\Talvex Doderuve Limited\\Logging";
    SHCreateDirectoryExW(m_hWnd, folder.c_str(), nullptr);  // else the dialog begins in the nearest one

    CFileDialog dialog(FALSE, L"", name.c_str(), OFN_HIDEREADONLY | OFN_CREATEPROMPT | OFN_OVERWRITEPROMPT,
                       L"Comma Separated Values (*.csv)\0*.csv\0");
    dialog.m_ofn.lpstrInitialDir = folder.c_str();
    const bool isNamed = dialog.DoModal(m_hWnd) == IDOK;
    const DWORD error = isNamed ? 0 : CommDlgExtendedError();
    if (!IsWindow()) return;  // the frame has dropped the page

    if (error != 0) {
        SetMessage(error == FNERR_INVALIDFILENAME ? L"Invalid filename." : L"Unknown error.");
    } else if (isNamed && !record.WriteCsv(dialog.GetPath(), now)) {
        SetMessage(FormatText(Translate(L"DATALOGGER_FILE_NOT_WRITTEN"), dialog.GetPath()));
    }
}
