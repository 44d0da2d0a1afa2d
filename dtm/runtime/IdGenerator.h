#pragma once

#include <string>

#include "platform/system/Types.h"

// Usable from any thread.
class CIdGenerator {
public:
    // Counts up for the whole module, beginning with 2; never 0.
    static ULONG GetId();
    // A new GUID: 36 characters, digits in lower case. Empty when there is none.
    static std::wstring GetGuidId();
};
