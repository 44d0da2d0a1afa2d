#pragma once

#include <string>

#include "dtm/Profibus/DPV1AccessSynchron.h"

// The DTM's one way to its device, for the device model and the services: records as hexadecimal text, and
// the blocks of a PROFIBUS PA device. Without a DP-V1 access everything but IsConnected throws
// NotInitialized.
//
// Who uses it owns the device meanwhile.
class CProfibusPAUtilities {
public:
    void SetDPV1Access(CDPV1AccessSynchron* access) { access_ = access; }
    void SetConnectionParameters(BYTE busAddress);

    bool IsConnected() const { return access_ && access_->IsConnected(); }
    // Makes a new connection, closing the one that is up, with time-outs of five seconds. Throws
    // NotInitialized before the connection parameters are set.
    void QuickConnect();
    ULONG GetConnectionNumber() const { return connectionNumber_; }  // of the last one; 0 before the first

    // A failure that is not the device's own answer ends the connection.
    std::wstring ReadFromDevice(BYTE slot, BYTE index);
    void WriteToDevice(BYTE slot, BYTE index, const std::wstring& data);

    bool ObtainOwnership(DWORD milliseconds) { return GetAccess().ObtainOwnership(milliseconds); }
    bool ReleaseOwnership() { return GetAccess().ReleaseOwnership(); }

    // Where a record's text ends before the value they throw InvalidIndex. What is no digit counts as 0.
    static BYTE GetByteFromBinHexString(const std::wstring& text, ULONG index);
    static WORD GetWordFromBinHexString(const std::wstring& text, ULONG index, bool bigEndian);

    struct BlockAddress {
        BYTE slot;
        BYTE startIndex;
    };
    // Types: 0 physical, 1 transducer, 2 function block. Blocks of a type are counted from 1. Throws
    // NotSpecified when the device has no such block.
    BlockAddress GetBlockAddressFromBlockTypeAndNumber(LONG blockType, BYTE blockNumber);

private:
    CDPV1AccessSynchron& GetAccess() const;  // throws NotInitialized
    template <class Work>
    auto Transact(const Work& work);
    std::wstring ReadDirectory(WORD objectCount);

    CDPV1AccessSynchron* access_ = nullptr;
    bool hasConnectionParameters_ = false;
    ULONG connectionNumber_ = 0;
};
