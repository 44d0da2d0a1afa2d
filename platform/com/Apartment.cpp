#include "platform/com/Apartment.h"

#include "platform/com/ApartmentState.h"
#include "platform/com/ComPtr.h"
#include "platform/system/Wait.h"

HRESULT CoInitialize(void* reserved) {
    return CoInitializeEx(reserved, COINIT_APARTMENTTHREADED);
}

HRESULT CoInitializeEx(void*, DWORD mode) {
    return mode & COINIT_APARTMENTTHREADED ? com::ApartmentState::Enter() : E_NOTIMPL;
}

void CoUninitialize() {
    com::ApartmentState::Leave();
}

HRESULT CoWaitForMultipleHandles(DWORD, DWORD milliseconds, ULONG count, const HANDLE* handles,
                                 DWORD* index) {
    if (!index || !handles || count == 0) return E_INVALIDARG;
    *index = 0;
    const DWORD result = com::ApartmentState::Current()
                             ? WaitServing(count, handles, milliseconds)
                             : WaitForMultipleObjects(count, handles, FALSE, milliseconds);
    if (result == WAIT_TIMEOUT) return RPC_S_CALLPENDING;
    if (result >= WAIT_OBJECT_0 && result < WAIT_OBJECT_0 + count)
        *index = result - WAIT_OBJECT_0;
    else if (result >= WAIT_ABANDONED_0 && result < WAIT_ABANDONED_0 + count)
        *index = result - WAIT_ABANDONED_0;
    else
        return E_FAIL;
    return S_OK;
}

HRESULT OleRun(IUnknown* object) {
    return object ? S_OK : E_INVALIDARG;
}
