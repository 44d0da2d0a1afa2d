#pragma once

#include "platform/system/Types.h"

// Events, mutexes and waits. A handle is one of an event, a mutex or a thread (platform/system/Thread.h).
// An event costs some memory and no file descriptor.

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

// Does not wake those who wait.
BOOL CloseHandle(HANDLE handle);

// Waits that serve nobody. The lowest signalled handle wins; `waitAll` is not supported and fails.
DWORD WaitForSingleObject(HANDLE handle, DWORD milliseconds);
DWORD WaitForMultipleObjects(DWORD count, const HANDLE* handles, BOOL waitAll, DWORD milliseconds);

// Returns WAIT_OBJECT_0 + count when the thread's queue holds any message or call, also one queued before
// the wait; signalled handles win over messages.
DWORD MsgWaitForMultipleObjects(DWORD count, const HANDLE* handles, BOOL waitAll, DWORD milliseconds,
                                DWORD wakeMask);

// Waits and meanwhile runs what other threads have submitted to this thread's queue (calls into its
// apartment, sent messages). Posted messages stay where they are.
DWORD WaitServing(DWORD count, const HANDLE* handles, DWORD milliseconds);

inline constexpr DWORD QS_ALLINPUT = 0xFF;

// Per thread.
DWORD GetLastError();
void SetLastError(DWORD error);

inline constexpr DWORD ERROR_FILE_NOT_FOUND = 2;
inline constexpr DWORD ERROR_PATH_NOT_FOUND = 3;
inline constexpr DWORD ERROR_ACCESS_DENIED = 5;
inline constexpr DWORD ERROR_INVALID_HANDLE = 6;
inline constexpr DWORD ERROR_SHARING_VIOLATION = 32;
inline constexpr DWORD ERROR_INVALID_PARAMETER = 87;
inline constexpr DWORD ERROR_MOD_NOT_FOUND = 126;
inline constexpr DWORD ERROR_PROC_NOT_FOUND = 127;
inline constexpr DWORD ERROR_ALREADY_EXISTS = 183;
inline constexpr DWORD ERROR_NOT_OWNER = 288;
inline constexpr DWORD ERROR_INVALID_WINDOW_HANDLE = 1400;
inline constexpr DWORD ERROR_INVALID_THREAD_ID = 1444;
