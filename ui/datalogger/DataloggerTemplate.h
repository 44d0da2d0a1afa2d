#pragma once

#include <array>
#include <vector>

#include "platform/window/DialogTemplate.h"
#include "ui/datalogger/TorqueRecord.h"

// What the datalogger page shows, and in which of its controls.

inline constexpr int dataloggerDialog = 207;

struct Caption {
    int id;
    const wchar_t* key;
};

// One direction of travel.
struct TorqueDirection {
    CTorqueRecord::Direction CTorqueRecord::*record;

    // Parameters.
    LONG measured;  // the torque at 0 %; the next ten are those at 10 % to 100 %
    LONG profiling;
    LONG setting;
    LONG counts;
    LONG clearCounts;  // a flag that is written only

    // Controls.
    std::array<int, 11> measuredTexts;
    int measuredDisplay;
    int profilingBox;
    int settingText;
    int settingGauge;
    int countsText;

    // Controls whose captions are translated.
    Caption group, profileGroup, settingsGroup, contactorGroup;
    Caption positionLabel, measuredLabel, settingLabel, countsLabel;
    Caption profilingLabel;  // that of the box
    Caption clearButton;

    // Labels that stay as they are.
    int firstPosition;  // 0 %; the next ten follow
    int scaleTop, scaleBottom;
};

inline constexpr TorqueDirection torqueDirections[] = {
    {
        .record = &CTorqueRecord::closing,
        .measured = 96,
        .profiling = 77,
        .setting = 78,
        .counts = 107,
        .clearCounts = 33,
        .measuredTexts = {239, 240, 241, 242, 243, 244, 245, 246, 271, 272, 273},
        .measuredDisplay = 310,
        .profilingBox = 208,
        .settingText = 205,
        .settingGauge = 309,
        .countsText = 211,
        .group = {201, L"DATALOGGER_GROUP_CLOSE_TORQUE"},
        .profileGroup = {300, L"DATALOGGER_GROUP_CLOSE_TORQUE_VISUALISATION"},
        .settingsGroup = {202, L"DATALOGGER_GROUP_CLOSE_TORQUE_SETTINGS"},
        .contactorGroup = {209, L"DATALOGGER_GROUP_CLOSE_TORQUE_CONTACTOR"},
        .positionLabel = {215, L"DATALOGGER_LABEL_VISUALISATION_CLOSE_TORQUE_ACTUATOR_POSITION"},
        .measuredLabel = {216, L"DATALOGGER_LABEL_VISUALISATION_CLOSE_TORQUE_MEASURED_TORQUE"},
        .settingLabel = {204, L"DATALOGGER_LABEL_SET_CLOSE_TORQUE"},
        .countsLabel = {212, L"DATALOGGER_LABEL_CLOSE_TORQUE_CONTACTOR_COUNTS"},
        .profilingLabel = {208, L"DATALOGGER_CLOSE_TORQUE_PROFILING_ENABLED"},
        .clearButton = {210, L"DATALOGGER_BUTTON_CLOSE_TORQUE_CONTACTOR_COUNT_CLEAR"},
        .firstPosition = 228,
        .scaleTop = 227,
        .scaleBottom = 108,
    },
    {
        .record = &CTorqueRecord::opening,
        .measured = 85,
        .profiling = 79,
        .setting = 80,
        .counts = 108,
        .clearCounts = 34,
        .measuredTexts = {274, 275, 276, 277, 278, 279, 280, 281, 282, 283, 284},
        .measuredDisplay = 304,
        .profilingBox = 254,
        .settingText = 251,
        .settingGauge = 313,
        .countsText = 258,
        .group = {247, L"DATALOGGER_GROUP_OPEN_TORQUE"},
        .profileGroup = {301, L"DATALOGGER_GROUP_OPEN_TORQUE_VISUALISATION"},
        .settingsGroup = {248, L"DATALOGGER_GROUP_OPEN_TORQUE_SETTINGS"},
        .contactorGroup = {255, L"DATALOGGER_GROUP_OPEN_TORQUE_CONTACTOR"},
        .positionLabel = {297, L"DATALOGGER_LABEL_OPEN_TORQUE_VISUALISATION_ACTUATOR_POSITION"},
        .measuredLabel = {296, L"DATALOGGER_LABEL_OPEN_TORQUE_VISUALISATION_MEASURED_POSITION"},
        .settingLabel = {250, L"DATALOGGER_LABEL_SET_OPEN_TORQUE"},
        .countsLabel = {257, L"DATALOGGER_LABEL_OPEN_TORQUE_CONTACTOR_COUNTS"},
        .profilingLabel = {254, L"DATALOGGER_OPEN_TORQUE_PROFILING_ENABLED"},
        .clearButton = {256, L"DATALOGGER_BUTTON_OPEN_TORQUE_CONTACTOR_COUNT_CLEAR"},
        .firstPosition = 285,
        .scaleTop = 298,
        .scaleBottom = 299,
    },
};

// Only for the open torque: it is set above 100 %.
inline constexpr Caption boostBox{270, L"DATALOGGER_OPEN_TORQUE_BOOST_ENABLED"};
inline constexpr Caption clearLogButton{302, L"DATALOGGER_BUTTON_CLEAR_DATALOGGER"};
inline constexpr Caption saveButton{315, L"DATALOGGER_BUTTON_SAVE_DATA"};

std::vector<Caption> GetDataloggerCaptions();
std::vector<DialogControl> BuildDataloggerTemplate();
