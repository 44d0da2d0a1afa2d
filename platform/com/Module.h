#pragma once

#include <atomic>

#include "platform/system/Types.h"

namespace com {

// The reasons to keep this module loaded. Hidden, so that each module counts its own.
[[gnu::visibility("hidden")]] inline std::atomic<LONG> moduleLocks{0};

}  // namespace com

// Counts as one reason to keep the module whose code makes it loaded, for as long as it lives.
class ModuleLock {
public:
    [[gnu::visibility("hidden")]] ModuleLock() { ++com::moduleLocks; }
    [[gnu::visibility("hidden")]] ~ModuleLock() { --com::moduleLocks; }
    ModuleLock(const ModuleLock&) = delete;
    ModuleLock& operator=(const ModuleLock&) = delete;
};
