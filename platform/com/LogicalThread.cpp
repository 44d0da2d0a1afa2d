/*
 * Gives each thread an id on first use and lets a scope replace it for a while.
 */
#include "platform/com/LogicalThread.h"

#include "platform/com/Apartment.h"

namespace com {

namespace {

thread_local GUID current;

}  // namespace

const GUID& CurrentLogicalThread() {
    if (current == GUID_NULL) CoCreateGuid(&current);
    return current;
}

// Asks through the function, so a fresh thread gets its own id first and has it back afterwards.
LogicalThreadScope::LogicalThreadScope(const GUID& id) : previous_(CurrentLogicalThread()) {
    current = id;
}

LogicalThreadScope::~LogicalThreadScope() {
    current = previous_;
}

}  // namespace com

HRESULT CoGetCurrentLogicalThreadId(GUID* id) {
    if (!id) return E_INVALIDARG;
    *id = com::CurrentLogicalThread();
    return S_OK;
}
