/*
 * Keeps a separate count for each thread; a negative change lowers it.
 */
#include "platform/com/HeldLocks.h"

namespace {

thread_local LONG heldLocks = 0;

}  // namespace

LONG GetHeldLocks() {
    return heldLocks;
}

void CountHeldLock(LONG change) {
    heldLocks += change;
}
