#pragma once

#include <functional>

#include "platform/system/Types.h"
#include "platform/system/Wait.h"

// Waits during which the calling thread's messages and the calls into its apartment go on. Keyboard and mouse
// input that arrives meanwhile is dropped. A WM_QUIT is kept: it stands in the queue again when the outermost
// of these functions returns on this thread.

// Dispatches everything that is pending now.
void PumpMessages();

// The result of WaitForMultipleObjects for the time during which nothing was signalled: WAIT_OBJECT_0 +
// index, WAIT_ABANDONED_0 + index, WAIT_TIMEOUT or WAIT_FAILED.
DWORD WaitForMultipleObjectsPumping(DWORD count, const HANDLE* handles, DWORD milliseconds);

// True when the handle is signalled; false for an abandoned mutex, too.
bool WaitForSingleObjectPumping(HANDLE handle, DWORD milliseconds);

// Pumps until the condition holds; false when the time has passed before.
bool PumpUntil(const std::function<bool()>& condition, DWORD milliseconds);
