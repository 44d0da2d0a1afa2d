#pragma once

#include "platform/com/ComPtr.h"
#include "platform/com/Unknown.h"

inline constexpr DWORD STREAM_SEEK_SET = 0;
inline constexpr DWORD STREAM_SEEK_CUR = 1;
inline constexpr DWORD STREAM_SEEK_END = 2;

struct IStream : IUnknown {
    static constexpr GUID iid = "0000000C-0000-0000-C000-000000000046"_guid;
    using Parent = IUnknown;

    // At the end of the stream: S_OK with fewer bytes.
    virtual HRESULT Read(void* data, ULONG size, ULONG* read) = 0;
    virtual HRESULT Write(const void* data, ULONG size, ULONG* written) = 0;
    virtual HRESULT Seek(LONGLONG distance, DWORD origin, ULONGLONG* position) = 0;
};

struct IPersistStreamInit : IUnknown {
    static constexpr GUID iid = "7FD52380-4E07-101B-AE2D-08002B2EC713"_guid;
    using Parent = IUnknown;

    virtual HRESULT GetClassID(CLSID* classId) = 0;
    virtual HRESULT IsDirty() = 0;  // S_OK dirty, S_FALSE clean
    virtual HRESULT Load(IStream* stream) = 0;
    virtual HRESULT Save(IStream* stream, BOOL clearDirty) = 0;
    virtual HRESULT GetSizeMax(ULONGLONG* size) = 0;
    virtual HRESULT InitNew() = 0;
};

using IStreamPtr = _com_ptr_t<IStream>;
using IPersistStreamInitPtr = _com_ptr_t<IPersistStreamInit>;

// A stream in memory, usable from any thread; `memory` must be null.
HRESULT CreateStreamOnHGlobal(HANDLE memory, BOOL deleteOnRelease, IStream** stream);
