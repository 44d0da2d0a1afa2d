/*
 * Declares the two sides of an error object, one to fill it and one to read it, and the functions
 * that make, store and fetch it.
 */
#pragma once

#include "platform/com/Bstr.h"
#include "platform/com/ComPtr.h"
#include "platform/com/Unknown.h"

struct IErrorInfo : IUnknown {
    // CComObjectRoot compares a query with `iid` and then climbs through `Parent`, stopping where
    // that is IUnknown.
    static constexpr GUID iid = "1CF2B120-547D-101B-8E65-08002B2BD119"_guid;
    using Parent = IUnknown;

    virtual HRESULT GetGUID(GUID* guid) = 0;
    virtual HRESULT GetSource(BSTR* source) = 0;
    virtual HRESULT GetDescription(BSTR* description) = 0;
};

struct ICreateErrorInfo : IUnknown {
    static constexpr GUID iid = "22F03340-547D-101B-8E65-08002B2BD119"_guid;
    using Parent = IUnknown;

    virtual HRESULT SetGUID(REFIID guid) = 0;
    virtual HRESULT SetSource(LPWSTR source) = 0;
    virtual HRESULT SetDescription(LPWSTR description) = 0;
};

using IErrorInfoPtr = _com_ptr_t<IErrorInfo>;
using ICreateErrorInfoPtr = _com_ptr_t<ICreateErrorInfo>;

// The caller owns the reference it gets. E_INVALIDARG when `info` is null.
HRESULT CreateErrorInfo(ICreateErrorInfo** info);
// One error info per thread; reading it clears it (S_FALSE when there was none).
HRESULT SetErrorInfo(ULONG reserved, IErrorInfo* info);
HRESULT GetErrorInfo(ULONG reserved, IErrorInfo** info);
