#pragma once

#include "platform/system/Handle.h"
#include "platform/system/LastError.h"
#include "platform/system/Types.h"

// Events, mutexes and waits. A thread waits for an event, a mutex or another thread
// (platform/system/Thread.h) by its handle, which CloseHandle ends without waking those who wait. An event
// costs some memory and no file descriptor.

inline constexpr DWORD WAIT_OBJECT_0 = 0;
inline constexpr DWORD WAIT_ABANDONED_0 = 0x80;
inline constexpr DWORD WAIT_TIMEOUT = 258;
inline constexpr DWORD WAIT_FAILED = 0xFFFFFFFF;
inline constexpr DWORD MAXIMUM_WAIT_OBJECTS = 64;

// An auto-reset event releases exactly one waiter and keeps a signal that nobody has claimed.
HANDLE CreateEventW(void* security, BOOL manualReset, BOOL initialState, LPCWSTR name);
BOOL SetEvent(HANDLE event);
BOOL ResetEvent(HANDLE event);

// Owned by a thread, re-entrant; an owner that ends leaves it abandoned, which counts as obtained.
HANDLE CreateMutexW(void* security, BOOL initiallyOwned, LPCWSTR name);
BOOL ReleaseMutex(HANDLE mutex);

// Waits that serve nobody. The lowest signalled handle wins; `waitAll` is not supported and fails.
DWORD WaitForSingleObject(HANDLE handle, DWORD milliseconds);
DWORD WaitForMultipleObjects(DWORD count, const HANDLE* handles, BOOL waitAll, DWORD milliseconds);

// Returns WAIT_OBJECT_0 + count when the thread's queue holds any message or call, also one queued before
// the wait; signalled handles win over messages.
DWORD MsgWaitForMultipleObjects(DWORD count, const HANDLE* handles, BOOL waitAll, DWORD milliseconds,
                                DWORD wakeMask);
inline constexpr DWORD QS_ALLINPUT = 0xFF;  // the only wake mask

// Waits and meanwhile runs what other threads have submitted to this thread's queue (calls into its
// apartment, sent messages). Posted messages stay where they are.
DWORD WaitServing(DWORD count, const HANDLE* handles, DWORD milliseconds);
