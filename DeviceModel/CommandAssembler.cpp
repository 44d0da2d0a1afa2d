#include "DeviceModel/CommandAssembler.h"

#include "DeviceModel/CommandDataAssembler.h"
#include "DeviceModel/CommandDataDisassembler.h"
#include "DeviceModel/IVirtualMemory.h"

namespace {

constexpr ULONG usualRequest = 240;  // the longest record of DP-V1; a longer request only takes longer

}  // namespace

const CTransaction* CCommandAssembler::FindTransaction(LONG command, LONG transaction) const {
    const CCommand* found = FindCommand(command);
    return found ? found->GetTransaction(transaction) : nullptr;
}

std::wstring CCommandAssembler::AssembleRequest(LONG command, LONG transaction, IVirtualMemory& memory) {
    const CTransaction* found = FindTransaction(command, transaction);
    if (!found || found->GetRequestItems().empty()) return {};
    CBinaryBuffer request(usualRequest);
    CCommandDataAssembler(memory).AssembleData(found->GetRequestItems(), request);
    return request.ToHexString();
}

void CCommandAssembler::AnalyseHexStringByteArray(const std::wstring& response,
                                                  const CCommandIdentifier& command, IVirtualMemory& memory) {
    const CTransaction* found = FindTransaction(command.command, command.transaction);
    if (!found || found->GetResponseItems().empty()) return;
    CCommandDataDisassembler(memory, notice_).DisassembleData(found->GetResponseItems(), response);
}
