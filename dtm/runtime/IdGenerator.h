#pragma once

#include <string>

#include "platform/system/Types.h"

// Usable from any thread.
class CIdGenerator {
public:
    // From one counter of the process; the first is 2.
    static ULONG GetId();
    // A new GUID: 36 characters, digits in lower case. Empty when there is none.
    static std::wstring GetGuidId();
};
