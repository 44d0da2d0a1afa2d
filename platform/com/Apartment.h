#pragma once

#include "platform/com/Unknown.h"

// A thread that enters an apartment has one queue for its messages and for calls from other threads. A call
// into another apartment runs on its thread while that dispatches messages or waits in a serving wait; the
// caller meanwhile serves calls to itself. Every apartment is single-threaded; the free-threaded one does not
// exist.

inline constexpr DWORD COINIT_APARTMENTTHREADED = 2;

// S_FALSE on a thread that is in its apartment already; that call, too, needs its CoUninitialize. The last
// one fails queued and later calls into the apartment, drops its entries in the interface table and makes
// last releases quiet.
HRESULT CoInitialize(void* reserved);
// Every apartment is single-threaded: any other mode gives E_NOTIMPL.
HRESULT CoInitializeEx(void* reserved, DWORD mode);
void CoUninitialize();

// S_OK when a handle is signalled; serves calls and sent messages meanwhile. On a thread without apartment it
// is an ordinary wait.
HRESULT CoWaitForMultipleHandles(DWORD flags, DWORD milliseconds, ULONG count, const HANDLE* handles,
                                 DWORD* index);

// The same on each call of a thread; while the thread serves a call, the id of that call's first caller.
HRESULT CoGetCurrentLogicalThreadId(GUID* id);

// Process-wide.
struct IGlobalInterfaceTable : IUnknown {
    static constexpr GUID iid = "00000146-0000-0000-C000-000000000046"_guid;
    using Parent = IUnknown;

    // Takes a reference; the cookie is never 0.
    virtual HRESULT RegisterInterfaceInGlobal(IUnknown* object, REFIID iid, DWORD* cookie) = 0;
    virtual HRESULT RevokeInterfaceFromGlobal(DWORD cookie) = 0;
    // The very object in its own apartment, a proxy elsewhere. Never calls the owner.
    virtual HRESULT GetInterfaceFromGlobal(DWORD cookie, REFIID iid, void** object) = 0;
};

inline constexpr GUID CLSID_StdGlobalInterfaceTable = "00000323-0000-0000-C000-000000000046"_guid;

// Runs an embedded object; an in-process object is always running.
HRESULT OleRun(IUnknown* object);
