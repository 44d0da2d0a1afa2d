/*
 * Declares the counting interface that the test module implements and proxies, and the class id
 * for creating its object.
 */
#pragma once

#include "platform/com/ComPtr.h"

struct ICounter : IUnknown {
    static constexpr GUID iid = "0F7B1A5C-6E0E-4B60-8C5B-0D2E8E9A7001"_guid;
    using Parent = IUnknown;

    virtual HRESULT Next(LONG* number) = 0;
};

using ICounterPtr = _com_ptr_t<ICounter>;

inline constexpr GUID CLSID_Counter = "0F7B1A5C-6E0E-4B60-8C5B-0D2E8E9A7002"_guid;
