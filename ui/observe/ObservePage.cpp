#include "ui/observe/ObservePage.h"

#include <algorithm>
#include <iterator>

#include "dtm/runtime/Conversions.h"
#include "interfaces/ActuatorParameters.h"
#include "interfaces/UINotifications.h"
#include "platform/window/Timer.h"
#include "ui/framework/GlobalUtilities.h"
#include "ui/framework/model/EditSession.h"

namespace {

using namespace ActuatorParameter;

constexpr std::uintptr_t readTimer = 1;
constexpr DWORD readInterval = 5000;
constexpr OLE_COLOR notAvailable = 0;

// The traces, in the order of the chart's channels.
struct Trend {
    LONG parameter;
    const wchar_t* channel;
    const wchar_t* titleKey;
    OLE_COLOR color;
};
constexpr Trend trends[] = {
    {torque, L"torque_feedback", L"var_TORQUE_LABEL", 0x2222AC},
    {position, L"position_feedback", L"var_POSITION_LABEL", 0x00FF00},
    {temperature, L"temperature_feedback", L"var_TEMPER_LABEL", 0xFF9E00},
    {analogueInput, L"analog_feedback", L"var_ANALOG_LABEL", 0x0080FF},
};

std::size_t TrendOf(LONG parameter) {
    return static_cast<std::size_t>(std::ranges::find(trends, parameter, &Trend::parameter) - trends);
}

}  // namespace

BOOL CObservePage::ProcessWindowMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam,
                                        LRESULT& result, DWORD map) {
    if (message == WM_TIMER) {
        Try([this] {
            if (actuatorType_ == 0) RequestRead(actuatorType);
            RequestValues();
        });
        result = 0;
        return TRUE;
    }
    return COnlinePage::ProcessWindowMessage(window, message, wParam, lParam, result, map);
}

void CObservePage::OnInitDialog(LPARAM) {
    KeepRoomForDialog();

    // Percentages, and temperature and analogue value beside them.
    chart_.Create(m_hWnd, chartGroup, {18, 140}, 15, {{0, 130}, {-100, 250}},
                  {{trends[0].channel, trends[0].color, false, 0},
                   {trends[1].channel, trends[1].color, true, 0},
                   {trends[2].channel, trends[2].color, false, 1},
                   {trends[3].channel, trends[3].color, false, 1}});
    ForEachObserveValue([this](const ObserveValue& value) { SetUpDisplay(value); });
    for (const LONG parameter : {torque, temperature, analogueInput}) ShowTrend(parameter, false);
    SetCaptions();
}

void CObservePage::SetUpDisplay(const ObserveValue& value) {
    ::EnableWindow(GetDlgItem(value.display), FALSE);  // it takes no input
    const IInstrumentPtr display = FindDisplay<IInstrument>(value.display);
    switch (value.kind) {
        case DisplayKind::Number: display->SetSize(68, 28); break;
        case DisplayKind::Lamp: display->SetSize(16, 16); break;
        case DisplayKind::Toggle:
            display->SetSize(50, 15);
            if (const ISwitchTogglePtr toggle = display) toggle->SetKnobWidth(20);
            break;
    }
    HideValue(value);  // until it comes
}

// A toggle would point to one of its texts, and a lamp that is off says something, too.
void CObservePage::HideValue(const ObserveValue& value) {
    if (value.kind == DisplayKind::Number) {
        _com_util_CheckError(FindDisplay<ISevenSegmentAnalog>(value.display)->SetSegmentColor(notAvailable));
    } else {
        ::ShowWindow(GetDlgItem(value.display), SW_HIDE);
    }
}

void CObservePage::HideOldValues() {
    ForEachObserveValue([this](const ObserveValue& value) {
        if (!IsPresent(value.parameter)) HideValue(value);
    });
}

void CObservePage::RefreshControls() {
    COnlinePage::RefreshControls();
    HideOldValues();
}

void CObservePage::SetCaptions() {
    const auto setText = [this](int id, const wchar_t* key) {
        if (id != 0 && key) SetCaption(id, key);
    };
    for (const ObserveGroup& group : GetObserveGroups()) setText(group.id, group.captionKey);
    chart_.SetTimeAxisTitle(Translate(L"OBSERVE_X_AXIS_TITLE"));
    chart_.SetValueAxisTitle(0, Translate(L"OBSERVE_Y_AXIS_TITLE_0"));
    chart_.SetValueAxisTitle(1, Translate(L"OBSERVE_Y_AXIS_TITLE_1"));
    for (std::size_t i = 0; i < std::size(trends); ++i) {
        chart_.SetChannelTitle(i, Translate(trends[i].titleKey));
    }
    ForEachObserveValue([&](const ObserveValue& value) {
        setText(value.label, (std::wstring(value.name) + L"_LABEL").c_str());
        setText(value.firstText, value.firstKey);
        setText(value.secondText, value.secondKey);
    });
}

void CObservePage::OnActivate() {
    COnlinePage::OnActivate();
    SetTimer(readTimer, readInterval);
}

void CObservePage::OnDeactivate() {
    KillTimer(readTimer);
    COnlinePage::OnDeactivate();
}

void CObservePage::StartObserving() {
    ForEachObserveValue([this](const ObserveValue& value) {
        const std::wstring help = Translate(std::wstring(value.name) + L"_HELP");
        for (const int id : {value.label, value.display, value.firstText, value.secondText}) {
            if (id != 0) AddToolTip(GetDlgItem(id), help);
        }
        if (value.kind != DisplayKind::Number) {
            EnableTexts(value.parameter, ReadDescription(value.parameter).visible);
        }
    });
    RequestRead(actuatorType);  // it may be another one by now
    RequestValues();
}

void CObservePage::StopObserving() {
    ForEachObserveValue([this](const ObserveValue& value) {
        for (const int id : {value.label, value.display, value.firstText, value.secondText}) {
            if (id != 0) RemoveToolTip(GetDlgItem(id));
        }
    });
}

void CObservePage::RequestValues() {
    if (HasTorque(actuatorType_)) {
        RequestRead(torque);
        RequestRead(temperature);
    }
    // Each of these brings its whole record, and with it the other values of the page.
    for (const LONG parameter : {position, analogueInput, locked, relayOutput1, remoteSelected}) {
        RequestRead(parameter);
    }
    HideOldValues();
}

void CObservePage::OnUpdateUI(LONG kind, const std::wstring& payload) {
    if (kind == UI_NOTIFY_DTMINFO) {
        if (CGlobalUtilities::GetNodeValue(CGlobalUtilities::LoadXml(payload), L"//@languageChanged") == L"1")
            SetCaptions();
    } else if (kind == UI_NOTIFY_VALUE_STORED) {
        UpdateValue(CConversions::to_long(payload));
    } else if (kind == UI_NOTIFY_DESCRIPTION_CHANGED) {
        const LONG parameter = CConversions::to_long(payload);
        EnableTexts(parameter, ReadDescription(parameter).visible);
    }
    if (payload == std::to_wstring(actuatorType)) {
        actuatorType_ = CConversions::to_unsigned(ReadDescription(actuatorType).value);
        for (const LONG parameter : {torque, temperature}) {
            if (HasTorque(actuatorType_)) {
                EnableTexts(parameter, true);  // its display is lit by its first value
            } else {
                ShowTrend(parameter, false);
            }
        }
    }
}

CObservePage::Description CObservePage::ReadDescription(LONG parameter) {
    LONG type = 0;
    _bstr_t text;
    _com_util_CheckError(dtm_->GetParameterDescription(DataSet::Online, parameter, &type, text.GetAddress()));
    const IXMLDOMDocument2Ptr document = CGlobalUtilities::LoadXml(text.str());
    const auto read = [&](const wchar_t* query, const wchar_t* otherwise) {
        return CGlobalUtilities::GetNodeValue(document, query, otherwise);
    };
    return {read(L"//ControlData/@value", L""), read(L"//ControlData/@unit", L""),
            CConversions::to_bool(read(L"//ControlData/@visible", L"1"))};
}

void CObservePage::UpdateValue(LONG parameter) {
    const ObserveValue* value = FindObserveValue(parameter);
    if (!value) return;
    const Description description = ReadDescription(parameter);
    if (!description.visible) return HideValue(*value);  // the actuator lacks it, though not its record
    switch (value->kind) {
        case DisplayKind::Number: ShowNumber(*value, description); break;
        case DisplayKind::Lamp:
            FindDisplay<ILedRound>(value->display)
                ->SetOn(description.value == L"1" ? VARIANT_TRUE : VARIANT_FALSE);
            ::ShowWindow(GetDlgItem(value->display), SW_SHOWNA);
            break;
        case DisplayKind::Toggle:
            FindDisplay<ISwitchToggle>(value->display)
                ->SetOn(description.value == std::wstring(1, value->secondValue) ? VARIANT_TRUE
                                                                                 : VARIANT_FALSE);
            ::ShowWindow(GetDlgItem(value->display), SW_SHOWNA);
            break;
    }
}

void CObservePage::ShowNumber(const ObserveValue& value, const Description& description) {
    CWindow(GetDlgItem(value.firstText)).SetWindowText(description.unit.c_str());
    const double number = CConversions::to_double(description.value);
    _com_util_CheckError(FindDisplay<ISevenSegmentAnalog>(value.display)->SetValue(number));
    chart_.Add(TrendOf(value.parameter), number);
    ShowTrend(value.parameter, true);
}

void CObservePage::EnableTexts(LONG parameter, bool enable) {
    const ObserveValue* value = FindObserveValue(parameter);
    if (!value) return;
    for (const int id : {value->label, value->firstText, value->secondText}) {
        if (id != 0) ::EnableWindow(GetDlgItem(id), enable);
    }
}

void CObservePage::ShowTrend(LONG parameter, bool available) {
    EnableTexts(parameter, available);
    const std::size_t trend = TrendOf(parameter);
    const int display = FindObserveValue(parameter)->display;
    _com_util_CheckError(FindDisplay<ISevenSegmentAnalog>(display)->SetSegmentColor(
        available ? trends[trend].color : notAvailable));
    chart_.ShowChannel(trend, available);
}
