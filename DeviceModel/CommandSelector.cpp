#include "DeviceModel/CommandSelector.h"

#include "DeviceModel/ICommonServices.h"
#include "dtm/runtime/BaseException.h"
#include "dtm/runtime/LanguageSupport.h"
#include "platform/system/FormatText.h"

void CCommandSelector::RegisterCommand(LONG parameterId, LONG command, LONG transaction, bool write) {
    (write ? writeCommands_ : readCommands_).emplace(parameterId, CCommandIdentifier{command, transaction});
}

CCommandIdentifier CCommandSelector::GetCommandIdentifierForParameter(LONG parameterId, bool write) const {
    const Commands& commands = write ? writeCommands_ : readCommands_;
    const auto found = commands.find(parameterId);
    if (found != commands.end()) return found->second;
    commonServices_->GetLogger()->Log(0,
                                      FormatText(write ? L"No command to write parameter with ID %d"
                                                       : L"No command to read parameter with ID %d",
                                                 parameterId),
                                      {});
    throw CBaseException(
        FormatSourceLocation(),
        TranslateText(write ? L"COMMAND_SELECTOR_NO_COMMAND_WRITE" : L"COMMAND_SELECTOR_NO_COMMAND_READ"),
        std::wstring());
}
