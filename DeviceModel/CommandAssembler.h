#pragma once

#include "DeviceModel/CommandSelector.h"
#include "DeviceModel/CommandStore.h"

class IReadNotice;
class IVirtualMemory;

// Holds the commands and turns the values of a memory into their requests and back. Failures are
// those of CCommandDataAssembler and CCommandDataDisassembler.
class CCommandAssembler {
public:
    // The notice may be null.
    CCommandAssembler(ICommonServices* commonServices, IReadNotice* notice)
        : store_(commonServices), notice_(notice) {}

    CCommand* FindCommand(LONG id) const { return store_.FindCommand(id); }
    void AddCommand(std::unique_ptr<CCommand> command, LONG id) { store_.AddCommand(std::move(command), id); }

    // The request as hexadecimal text; empty for an unknown command or transaction and for one without
    // request.
    std::wstring AssembleRequest(LONG command, LONG transaction, IVirtualMemory& memory);
    // Stores what a transaction's response brings, which is hexadecimal text.
    void AnalyseHexStringByteArray(const std::wstring& response, const CCommandIdentifier& command,
                                   IVirtualMemory& memory);

private:
    const CTransaction* FindTransaction(LONG command, LONG transaction) const;

    CCommandStore store_;
    IReadNotice* notice_;
};
