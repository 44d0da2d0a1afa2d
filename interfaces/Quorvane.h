#pragma once

#include "platform/com/ComPtr.h"
#include "platform/com/Variant.h"

// The DTM of the actuators, as a frame creates it, and the jobs that it does for its user interfaces.

inline constexpr CLSID CLSID_DTMCore = "73E10A6A-7658-4181-8910-D692DB722021"_guid;
inline constexpr wchar_t dtmCoreProgId[] = L"Quorvane.DTMCore";

struct IDTMCore : IDispatch {
    static constexpr GUID iid = "CAE9E579-8F4E-4FF4-BB0C-B05DE7D0AC76"_guid;
    using Parent = IDispatch;
};

// Uploads, resets and default names are queued; their outcome comes as a notification.
struct ITalvexActuatorDTMAccess : IDispatch {
    static constexpr GUID iid = "776D8B95-3AFB-4BE7-AB76-2F182B404F2A"_guid;
    using Parent = IDispatch;

    virtual HRESULT UploadDataloggerRequest(BSTR filename, VARIANT_BOOL* result) = 0;
    virtual HRESULT ResetDataloggerRequest(VARIANT_BOOL* result) = 0;
    virtual HRESULT UploadEepromRequest(BSTR filename, VARIANT_BOOL* result) = 0;
    virtual HRESULT ViewDataloggerFileRequest(BSTR filename, BSTR* fileContent, VARIANT_BOOL* result) = 0;
    virtual HRESULT ViewEepromFileRequest(BSTR filename, BSTR* fileContent, VARIANT_BOOL* result) = 0;
    virtual HRESULT RequestDefaultDataloggerFilename(VARIANT_BOOL* result) = 0;
    virtual HRESULT RequestDefaultEepromFilename(VARIANT_BOOL* result) = 0;
    virtual HRESULT CancelUploadDatalogger(VARIANT_BOOL* result) = 0;
    virtual HRESULT CancelUploadEeprom(VARIANT_BOOL* result) = 0;
};

using IDTMCorePtr = _com_ptr_t<IDTMCore>;
using ITalvexActuatorDTMAccessPtr = _com_ptr_t<ITalvexActuatorDTMAccess>;
