#pragma once

#include "platform/system/Types.h"

// Ids from one counter of the process; the first is 2. Usable from any thread.
class CIdGenerator {
public:
    static ULONG GetId();
};
