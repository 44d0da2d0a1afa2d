#pragma once

#include <string>

// What the software version of the actuator's interface card says, a text such as "VORT 1.23". Its parts are
// a decimal and a hexadecimal number. These are two different rules.

// Whether the identity check takes the card without further ado. Throws for a version that it cannot read.
bool IsOldDevice(bool singleDevice, const std::wstring& version);

struct CardFeatures {
    bool isNewer = false;   // relays, protection and identification texts
    bool isNewest = false;  // fewer relay functions
};
// A version that cannot be read has none of them, with a warning in the log.
CardFeatures GetCardFeatures(const std::wstring& version);
