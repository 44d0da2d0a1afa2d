#pragma once

#include <string>
#include <vector>

#include "DeviceModel/ByteGroup.h"

class CPrimitiveParameter;
class IVirtualMemory;

// Hears of each parameter whose value has come from the device.
class IReadNotice {
public:
    virtual ~IReadNotice() = default;
    virtual void ForgetInOptimizer(LONG parameterId) = 0;
};

// Stores the bytes of a response as the values of one memory; the layout is that of the requests.
class CCommandDataDisassembler {
public:
    // The notice may be null.
    CCommandDataDisassembler(IVirtualMemory& memory, IReadNotice* notice)
        : memory_(memory), notice_(notice) {}

    // Two hexadecimal digits for each byte; bytes behind the last item are ignored. Throws at the first item
    // that the response is too short for, or that the memory does not have; the items before it stay stored.
    void DisassembleData(const CTransaction::Items& items, const std::wstring& response);

private:
    void TakeItem(const CTransactionItem& item, CPrimitiveParameter& parameter);
    void OpenGroup(const CTransactionItem& item);
    void CloseGroup();
    BYTE* Require(ULONG size);  // the next bytes

    IVirtualMemory& memory_;
    IReadNotice* notice_;
    std::vector<BYTE> response_;
    std::size_t position_ = 0;
    ByteGroup group_;
};
