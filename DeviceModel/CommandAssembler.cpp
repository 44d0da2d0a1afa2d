#include "DeviceModel/CommandAssembler.h"

#include "DeviceModel/CommandDataAssembler.h"
#include "DeviceModel/CommandDataDisassembler.h"
#include "DeviceModel/IParameters.h"

namespace {

constexpr ULONG usualRequest = 240;  // the longest record of DP-V1; a longer request only takes longer

}  // namespace

const CTransaction* CCommandAssembler::FindTransaction(LONG command, LONG transaction) const {
    const CCommand* found = FindCommand(command);
    return found ? found->GetTransaction(transaction) : nullptr;
}

// Another thread may select another memory at any time, so each run stays with the one that it began with.

std::wstring CCommandAssembler::AssembleRequest(LONG command, LONG transaction) {
    const CTransaction* found = FindTransaction(command, transaction);
    if (!found || found->GetRequestItems().empty()) return {};
    CBinaryBuffer request(usualRequest);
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
