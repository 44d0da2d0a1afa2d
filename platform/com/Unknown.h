/*
 * Defines the result codes and the two root interfaces that COM objects and their callers share.
 * Each method returns an HRESULT whose sign tells success from failure, except the two that count
 * references. A caller reaches another interface of an object through QueryInterface and gives
 * each reference back with Release. IDispatch adds calls by name: GetIDsOfNames turns names into
 * ids, and Invoke takes such an id with its arguments packed in a DISPPARAMS.
 */
#pragma once

#include "platform/com/Guid.h"
#include "platform/system/Types.h"

inline constexpr HRESULT S_OK = 0;
// A success code as well, so a comparison with S_OK alone would take it for a failure; SUCCEEDED
// accepts both.
inline constexpr HRESULT S_FALSE = 1;
// The literal has its top bit set and is unsigned; the cast makes it a negative HRESULT, which is
// what FAILED tests for.
inline constexpr HRESULT E_NOTIMPL = static_cast<HRESULT>(0x80004001);
inline constexpr HRESULT E_NOINTERFACE = static_cast<HRESULT>(0x80004002);
inline constexpr HRESULT E_POINTER = static_cast<HRESULT>(0x80004003);
inline constexpr HRESULT E_ABORT = static_cast<HRESULT>(0x80004004);
inline constexpr HRESULT E_FAIL = static_cast<HRESULT>(0x80004005);
inline constexpr HRESULT E_UNEXPECTED = static_cast<HRESULT>(0x8000FFFF);
inline constexpr HRESULT E_ACCESSDENIED = static_cast<HRESULT>(0x80070005);
inline constexpr HRESULT E_OUTOFMEMORY = static_cast<HRESULT>(0x8007000E);
inline constexpr HRESULT E_INVALIDARG = static_cast<HRESULT>(0x80070057);
inline constexpr HRESULT STG_E_INVALIDFUNCTION = static_cast<HRESULT>(0x80030001);
inline constexpr HRESULT STG_E_MEDIUMFULL = static_cast<HRESULT>(0x80030070);
inline constexpr HRESULT RPC_E_SERVERFAULT = static_cast<HRESULT>(0x80010105);
inline constexpr HRESULT RPC_E_WRONG_THREAD = static_cast<HRESULT>(0x8001010E);
inline constexpr HRESULT RPC_E_DISCONNECTED = static_cast<HRESULT>(0x80010108);
// Despite the S in its name, this value has the top bit set, so FAILED is true for it.
inline constexpr HRESULT RPC_S_CALLPENDING = static_cast<HRESULT>(0x80010115);
inline constexpr HRESULT CO_E_NOTINITIALIZED = static_cast<HRESULT>(0x800401F0);
inline constexpr HRESULT CO_E_CLASSSTRING = static_cast<HRESULT>(0x800401F3);
inline constexpr HRESULT CO_E_DLLNOTFOUND = static_cast<HRESULT>(0x800401F8);
inline constexpr HRESULT CO_E_ERRORINDLL = static_cast<HRESULT>(0x800401F9);
inline constexpr HRESULT REGDB_E_CLASSNOTREG = static_cast<HRESULT>(0x80040154);
inline constexpr HRESULT CLASS_E_NOAGGREGATION = static_cast<HRESULT>(0x80040110);
inline constexpr HRESULT CLASS_E_CLASSNOTAVAILABLE = static_cast<HRESULT>(0x80040111);
inline constexpr HRESULT DISP_E_MEMBERNOTFOUND = static_cast<HRESULT>(0x80020003);
inline constexpr HRESULT DISP_E_TYPEMISMATCH = static_cast<HRESULT>(0x80020005);
inline constexpr HRESULT DISP_E_UNKNOWNNAME = static_cast<HRESULT>(0x80020006);
inline constexpr HRESULT DISP_E_BADVARTYPE = static_cast<HRESULT>(0x80020008);
inline constexpr HRESULT DISP_E_OVERFLOW = static_cast<HRESULT>(0x8002000A);

constexpr bool FAILED(HRESULT result) {
    return result < 0;
}
constexpr bool SUCCEEDED(HRESULT result) {
    return result >= 0;
}

// An interface is an abstract class that declares `iid`, its own id, and `Parent`, the interface it extends;
// the order of its methods is its contract.
struct IUnknown {
    static constexpr GUID iid = "00000000-0000-0000-C000-000000000046"_guid;

    virtual HRESULT QueryInterface(REFIID iid, void** object) = 0;
    virtual ULONG AddRef() = 0;
    virtual ULONG Release() = 0;

protected:
    // Protected and not virtual: an object cannot be deleted through an interface pointer, which
    // leaves Release as the way to end its life, and no destructor entry gets into the method
    // table.
    ~IUnknown() = default;
};

// A declaration is enough here, since only pointers to it are used; Variant.h includes this header
// and defines the struct.
struct VARIANT;
using DISPID = LONG;
using LCID = DWORD;

struct DISPPARAMS {
    VARIANT* rgvarg = nullptr;  // last argument first
    // Ids for the first cNamedArgs entries of rgvarg; the positional arguments follow them, still
    // in reverse order.
    DISPID* rgdispidNamedArgs = nullptr;
    UINT cArgs = 0;
    UINT cNamedArgs = 0;
};

// These are separate bits, so one call can carry several, such as method and property get together
// as 3.
inline constexpr WORD DISPATCH_METHOD = 1;
inline constexpr WORD DISPATCH_PROPERTYGET = 2;
inline constexpr WORD DISPATCH_PROPERTYPUT = 4;

struct IDispatch : IUnknown {
    static constexpr GUID iid = "00020400-0000-0000-C000-000000000046"_guid;
    using Parent = IUnknown;

    virtual HRESULT GetTypeInfoCount(UINT* count) = 0;
    virtual HRESULT GetTypeInfo(UINT index, LCID locale, IUnknown** typeInfo) = 0;
    virtual HRESULT GetIDsOfNames(REFIID reserved, LPWSTR* names, UINT count, LCID locale, DISPID* ids) = 0;
    virtual HRESULT Invoke(DISPID member, REFIID reserved, LCID locale, WORD flags, DISPPARAMS* arguments,
                           VARIANT* result, void* exception, UINT* badArgument) = 0;

protected:
    ~IDispatch() = default;
};
