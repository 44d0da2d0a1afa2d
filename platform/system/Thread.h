#pragma once

#include <functional>
#include <mutex>

#include "platform/system/Types.h"

// Threads, critical sections and thread identity.

using ThreadStart = unsigned (*)(void*);

// Returns 0 when the thread cannot start. The handle is signalled when the thread has ended, and the thread
// goes on after its handle is closed. The module of `start` stays loaded until the thread has done its last
// work; if nobody else uses the module by then, the thread itself unloads it, just before its handle is
// signalled.
std::uintptr_t _beginthreadex(void* security, unsigned stackSize, ThreadStart start, void* argument,
                              unsigned initFlags, unsigned* threadId);

BOOL GetExitCodeThread(HANDLE thread, DWORD* exitCode);
inline constexpr DWORD STILL_ACTIVE = 259;

DWORD GetCurrentThreadId();
void Sleep(DWORD milliseconds);  // 0 lets other threads run

// Runs `work` on the current thread just before it ends, last registered first. The layer's own clean-up:
// `work` must stand in a library that is still loaded then.
void AtThreadEnd(std::function<void()> work);

// Re-entrant for the thread that owns it.
using CRITICAL_SECTION = std::recursive_mutex;
inline void EnterCriticalSection(CRITICAL_SECTION* section) {
    section->lock();
}
inline void LeaveCriticalSection(CRITICAL_SECTION* section) {
    section->unlock();
}
