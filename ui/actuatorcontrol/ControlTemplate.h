#pragma once

#include "interfaces/Instruments.h"
#include "platform/atl/DialogRows.h"
#include "platform/window/TrackBarMessages.h"

// What stands where on the actuator control page.

inline constexpr int controlDialog = 207;

enum ControlId : int {
    PositionTrack = 202,
    StopButton = 207,
    CloseButton = 208,
    OpenButton = 209,
    EmergencyButton = 210,
    PartialStrokeButton = 211,
    Relay1 = 214,
    Relay2 = 215,
    Relay3 = 216,
    Relay4 = 217,
    CurrentGroup = 218,
    TorqueGroup = 219,
    PositionGroup = 220,
    PositionDisplay = 224,
    OperationGroup = 225,
    DemandGroup = 226,
    RelayGroup = 227,
    ChartGroup = 230,
    TorqueGauge = 236,
    PositionGauge = 237,
    PositionEnabled = 239,
    TorqueDisplay = 240,
    DemandDisplay = 241,
    GoToButton = 247,
};

namespace rows {

constexpr DialogControl Relay(int id, LPCWSTR text, int x) {
    return Control(id, L"BUTTON", text, x, 318, 42, 10, BS_AUTOCHECKBOX | WS_DISABLED);
}

// Stop is the first one: it has the focus whenever the page gets it, so that a Return too many stops the
// valve. Nothing can be operated before the actuator says that it may be.
inline constexpr DialogControl controls[] = {
    Control(StopButton, L"BUTTON", L"Stop", 151, 269, 58, 14, WS_DISABLED),
    Control(OpenButton, L"BUTTON", L"Open", 15, 269, 57, 14, WS_DISABLED),
    Control(CloseButton, L"BUTTON", L"Close", 83, 269, 57, 14, WS_DISABLED),
    Control(EmergencyButton, L"BUTTON", L"ESD", 15, 286, 57, 14, WS_DISABLED),
    Control(PartialStrokeButton, L"BUTTON", L"Partial stroke", 83, 286, 57, 14, WS_DISABLED),
    Relay(Relay1, L"DO1", 15),
    Relay(Relay2, L"DO2", 66),
    Relay(Relay3, L"DO3", 116),
    Relay(Relay4, L"DO4", 167),
    Control(PositionEnabled, L"BUTTON", L"Position enabled", 235, 270, 68, 14, BS_AUTOCHECKBOX | WS_DISABLED),
    Control(GoToButton, L"BUTTON", L"Go to:", 306, 270, 50, 14, WS_DISABLED),
    Control(PositionTrack, L"msctls_trackbar32", nullptr, 233, 295, 189, 20, WS_DISABLED),

    Group(L"Visualisation", 7, 2, 426, 185, ChartGroup),
    Group(L"Current", 7, 187, 426, 69, CurrentGroup),
    Group(L"Torque feedback", 14, 197, 201, 53, TorqueGroup),
    Instrument(sevenSegmentAnalog, {}, 148, 204, 45, 17, TorqueDisplay),
    Label(L"%", 197, 209, 10),
    Instrument(linearGauge, "Color=0x2222AC", 15, 224, 193, 22, TorqueGauge),
    Group(L"Position feedback", 218, 197, 208, 53, PositionGroup),
    Instrument(sevenSegmentAnalog, "SegmentColor=0x00FF00", 362, 204, 45, 17, PositionDisplay),
    Label(L"%", 411, 209, 10),
    Instrument(linearGauge, "Color=0x00FF00", 220, 224, 201, 22, PositionGauge),
    Group(L"Actuator control", 7, 256, 208, 50, OperationGroup),
    Group(L"Relays", 7, 306, 208, 29, RelayGroup),
    Group(L"Position demand", 218, 256, 215, 79, DemandGroup),
    Instrument(sevenSegmentAnalog, {}, 362, 269, 45, 17, DemandDisplay),
    Label(L"%", 411, 274, 10),
    Label(L"0", 232, 287, 16, SS_CENTER, 235),
    Label(L"25", 276, 287, 16, SS_CENTER, 244),
    Label(L"50", 320, 287, 16, SS_CENTER, 238),
    Label(L"75", 364, 287, 16, SS_CENTER, 245),
    Label(L"100", 407, 287, 16, SS_CENTER, 234),
    Label(L"Position demand control is available when the actuator", 224, 316, 205),
    Label(L"has percentage position feedback capability fitted.", 224, 325, 205),
};

}  // namespace rows
