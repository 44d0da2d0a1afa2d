#include "ui/datalogger/DataloggerTemplate.h"

#include <initializer_list>

#include "interfaces/Instruments.h"
#include "platform/atl/DialogRows.h"

using namespace rows;

namespace {

constexpr LPCWSTR positions[] = {L"0", L"10", L"20", L"30", L"40", L"50", L"60", L"70", L"80", L"90", L"100"};

// In dialog units. The bars of a profile stand 28 pixels apart, the first one in the middle of its text.
constexpr int profileLeft = 95;
constexpr int barTextWidth = 18;
constexpr int BarTextLeft(int bar) {
    return profileLeft + (56 * bar + 1) / 3;
}

// Shows nothing before the value comes, and takes no input.
DialogControl Display(LPCWSTR classId, std::string_view properties, int x, int y, int width, int height,
                      int id) {
    DialogControl display = Instrument(classId, properties, x, y, width, height, id);
    display.style = WS_DISABLED;
    return display;
}

DialogControl Value(int x, int y, int width, DWORD style, int id) {
    return Label(L"0", x, y, width, style | WS_DISABLED, id);
}

DialogControl Box(int id, int x, int y, int width) {
    return Control(id, L"BUTTON", nullptr, x, y, width, 10, BS_AUTOCHECKBOX | BS_LEFTTEXT | WS_DISABLED);
}

DialogControl Button(const Caption& button, int x, int y, int width) {
    return Control(button.id, L"BUTTON", nullptr, x, y, width, 14, WS_DISABLED);
}

void AddDirection(std::vector<DialogControl>& controls, const TorqueDirection& direction, int y) {
    const auto add = [&](std::initializer_list<DialogControl> some) {
        controls.insert(controls.end(), some);
    };
    add({
        Group(nullptr, 7, y, 429, 150, direction.group.id),

        Group(nullptr, 13, y + 10, 296, 135, direction.profileGroup.id),
        Label(L"120 %", 63, y + 20, 28, SS_RIGHT, direction.scaleTop),
        Label(L"0 %", 63, y + 105, 28, SS_RIGHT, direction.scaleBottom),
        Display(spectrumDisplay, "BarCount=11\nBarColor=0x2222AC\nScaleMaximum=120", profileLeft, y + 21, 205,
                92, direction.measuredDisplay),
        Label(nullptr, 19, y + 117, 74, SS_LEFT, direction.positionLabel.id),
        Label(nullptr, 19, y + 131, 74, SS_LEFT, direction.measuredLabel.id),

        Group(nullptr, 313, y + 10, 117, 78, direction.settingsGroup.id),
        Label(nullptr, 319, y + 23, 60, SS_LEFT, direction.settingLabel.id),
        Value(381, y + 23, 40, SS_LEFT, direction.settingText),
        Display(linearGauge, "PositionMaximum=120\nLowerLimit=40\nColor=0x2222AC", 316, y + 37, 110, 24,
                direction.settingGauge),
        Box(direction.profilingBox, 319, y + 71, 45),

        Group(nullptr, 313, y + 92, 117, 53, direction.contactorGroup.id),
        Label(nullptr, 319, y + 106, 60, SS_LEFT, direction.countsLabel.id),
        Value(381, y + 106, 46, SS_LEFT, direction.countsText),
        Button(direction.clearButton, 319, y + 123, 50),
    });
    for (int bar = 0; bar < 11; ++bar) {
        const int x = BarTextLeft(bar);
        const auto index = static_cast<std::size_t>(bar);
        add({
            Label(positions[index], x, y + 117, barTextWidth, SS_CENTER, direction.firstPosition + bar),
            Value(x, y + 131, barTextWidth, SS_CENTER, direction.measuredTexts[index]),
        });
    }
}

}  // namespace

std::vector<Caption> GetDataloggerCaptions() {
    std::vector<Caption> captions{boostBox, clearLogButton, saveButton};
    for (const TorqueDirection& direction : torqueDirections) {
        captions.insert(
            captions.end(),
            {direction.group, direction.profileGroup, direction.settingsGroup, direction.contactorGroup,
             direction.positionLabel, direction.measuredLabel, direction.settingLabel, direction.countsLabel,
             direction.profilingLabel, direction.clearButton});
    }
    return captions;
}

std::vector<DialogControl> BuildDataloggerTemplate() {
    // Saving comes first: it has the focus whenever the page gets it, and a Return too many clears nothing.
    constexpr int closing = 2, opening = 155, buttons = 311;
    std::vector<DialogControl> controls{Button(saveButton, 7, buttons, 70)};
    AddDirection(controls, torqueDirections[0], closing);
    AddDirection(controls, torqueDirections[1], opening);
    controls.push_back(Box(boostBox.id, 381, opening + 71, 35));
    controls.push_back(Button(clearLogButton, 366, buttons, 70));
    return controls;
}
