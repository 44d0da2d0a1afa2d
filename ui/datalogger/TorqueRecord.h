#pragma once

#include <array>
#include <string>

#include "platform/system/Clock.h"

// What the actuator has recorded of its torque, as a file for spreadsheets. The texts are those of the DTM,
// empty for what has not been read.
struct CTorqueRecord {
    struct Direction {
        std::wstring setting;
        std::wstring contactorCounts;
        std::array<std::wstring, 11> measured;  // at 0 %, 10 % ... 100 % of the position
    };

    Direction closing;
    Direction opening;

    // False when the file has not been written as a whole.
    bool WriteCsv(const std::wstring& path, const SYSTEMTIME& time) const;
};
