#pragma once

#include <string_view>

#include "platform/system/Types.h"

// A version of the FDT schemas. Its text has one dot, and each character behind the last dot is a part of its
// own: "1.21" is 1.2.1.
class SchemaVersion {
public:
    void Set(LONG major, LONG minor, LONG release, LONG build);
    // What cannot be read is logged and leaves the version as it was.
    void Parse(std::wstring_view text);

    // Above 0 when this is the greater one: the difference of the first part that differs.
    LONG Compare(LONG major, LONG minor, LONG release, LONG build) const;
    LONG Compare(const SchemaVersion& other) const;

private:
    LONG parts_[4] = {};  // major, minor, release, build
};
