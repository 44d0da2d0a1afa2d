#include "ui/observe/ObserveTemplate.h"

#include "interfaces/Instruments.h"
#include "platform/atl/DialogRows.h"
#include "ui/observe/ObserveValues.h"

using namespace rows;

namespace {

// In dialog units: where the parts of a row stand, from the left edge of its group on.
struct Columns {
    int label, labelWidth;
    int first, firstWidth;
    int display;
    int second, secondWidth;
};
constexpr Columns statusColumns{7, 94, 104, 20, 127, 170, 16};
constexpr Columns busColumns{8, 112, 123, 70, 196, 239, 170};
constexpr Columns lampColumns{6, 24, 0, 0, 34, 0, 0};
constexpr Columns numberColumns{6, 86, 140, 14, 93, 0, 0};
constexpr int secondNumberColumn = 153;  // numbers stand in two columns

// A text with a tool tip.
DialogControl Text(int id, LPCWSTR text, int x, int y, int width, DWORD style = SS_LEFT) {
    return Label(text, x, y, width, style | SS_NOTIFY, id);
}

void AddRow(std::vector<DialogControl>& controls, const ObserveValue& value, int x, int y,
            const Columns& columns) {
    controls.push_back(Text(value.label, value.caption, x + columns.label, y, columns.labelWidth));
    const int display = x + columns.display;
    switch (value.kind) {
        case DisplayKind::Number:
            controls.push_back(Instrument(sevenSegmentAnalog, {}, display, y - 5, 45, 17, value.display));
            controls.push_back(Text(value.firstText, value.unit, x + columns.first, y, columns.firstWidth));
            break;
        case DisplayKind::Lamp:
            controls.push_back(Instrument(ledRound, "Glossy=1", display, y - 1, 11, 10, value.display));
            break;
        case DisplayKind::Toggle:
            controls.push_back(Instrument(switchToggle, {}, display, y, 33, 9, value.display));
            controls.push_back(
                Text(value.firstText, L"Yes", x + columns.first, y, columns.firstWidth, SS_RIGHT));
            controls.push_back(Text(value.secondText, L"No", x + columns.second, y, columns.secondWidth));
            break;
    }
}

}  // namespace

std::vector<DialogControl> BuildObserveTemplate() {
    std::vector<DialogControl> controls;
    for (const ObserveGroup& group : GetObserveGroups()) {
        controls.push_back(Group(group.caption, group.x, group.y, group.width, group.height, group.id));
        int row = 0;
        for (const ObserveValue& value : group.values) {
            const int index = row++;
            if (value.kind == DisplayKind::Number) {
                AddRow(controls, value, group.x + index / 2 * secondNumberColumn,
                       group.y + 21 + index % 2 * 28, numberColumns);
            } else if (value.kind == DisplayKind::Lamp) {
                AddRow(controls, value, group.x, group.y + 14 + index * 14, lampColumns);
            } else {
                const bool isWide = group.width > 200;
                AddRow(controls, value, group.x, group.y + 13 + index * 15,
                       isWide ? busColumns : statusColumns);
            }
        }
    }
    return controls;
}
