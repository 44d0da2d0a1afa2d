#pragma once

#include "DeviceModel/BinaryBuffer.h"
#include "DeviceModel/ByteGroup.h"

class CPrimitiveParameter;
class IVirtualMemory;

// Builds the bytes of a request from the values of one memory. Numbers travel with their highest byte first,
// texts as they are.
class CCommandDataAssembler {
public:
    explicit CCommandDataAssembler(IVirtualMemory& memory) : memory_(memory) {}

    // Nobody else changes the memory meanwhile. Throws for a parameter that the memory does not have.
    void AssembleData(const CTransaction::Items& items, CBinaryBuffer& request);

private:
    void AddItem(const CTransactionItem& item, CPrimitiveParameter& parameter, CBinaryBuffer& request);
    void FlushGroup(CBinaryBuffer& request);

    IVirtualMemory& memory_;
    ByteGroup group_;
};

// The parameter whose value an item carries. Null for an element that holds no value; throws for a parameter
// that the memory does not have.
CPrimitiveParameter* FindItemParameter(IVirtualMemory& memory, const CTransactionItem& item);
// Logs a value that travels.
void TraceParameter(CPrimitiveParameter& parameter);
