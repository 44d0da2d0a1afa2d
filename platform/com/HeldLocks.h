#pragma once

#include "platform/system/Types.h"

// How many locks the calling thread holds, and everybody for whom it works at this moment: the number travels
// with a call into another apartment. An object that is called from outside can so see that nothing is locked
// meanwhile. The scopes that hold locks count them.
LONG GetHeldLocks();
void CountHeldLock(LONG change);
