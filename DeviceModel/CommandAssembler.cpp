#include "DeviceModel/CommandAssembler.h"

#include "DeviceModel/CommandDataAssembler.h"
#include "DeviceModel/CommandDataDisassembler.h"
#include "DeviceModel/IParameters.h"

// Another thread may select another memory at any time, so each run stays with the one that it began with.

const CTransaction* CCommandAssembler::FindTransaction(LONG command, LONG transaction) const {
    const CCommand* found = FindCommand(command);
    return found ? found->GetTransaction(transaction) : nullptr;
}

std::wstring CCommandAssembler::AssembleRequest(LONG command, LONG transaction) {
    const CTransaction* found = FindTransaction(command, transaction);
    if (!found || found->GetRequestItems().empty()) return {};
    CBinaryBuffer request;
    CCommandDataAssembler(*parameters_->GetSelectedVirtualMemory())
        .AssembleData(found->GetRequestItems(), request);
    return request.ToHexString();
}

void CCommandAssembler::AnalyseHexStringByteArray(const std::wstring& response,
                                                  const CCommandIdentifier& command) {
    const CTransaction* found = FindTransaction(command.command, command.transaction);
    if (!found || found->GetResponseItems().empty()) return;
    CCommandDataDisassembler(*parameters_->GetSelectedVirtualMemory(), notice_)
        .DisassembleData(found->GetResponseItems(), response);
}
