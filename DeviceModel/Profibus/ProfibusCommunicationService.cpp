#include "DeviceModel/Profibus/ProfibusCommunicationService.h"

#include "DeviceModel/CommandAssembler.h"
#include "DeviceModel/ICommonServices.h"
#include "DeviceModel/IParameters.h"
#include "DeviceModel/Profibus/AutoProfibusAccessRelease.h"
#include "DeviceModel/Profibus/ProfibusBaselibraryInterfaces.h"
#include "DeviceModel/Profibus/ProfibusCommand.h"
#include "dtm/runtime/CatchLadder.h"
#include "dtm/runtime/LanguageSupport.h"
#include "platform/system/FormatText.h"

CProfibusCommunicationService::CProfibusCommunicationService(IParameters& parameters,
                                                             IDTMNotification& notification,
                                                             IDTMStatus& dtmStatus,
                                                             ICommonServices& commonServices)
    : CCommunicationService(parameters, notification, dtmStatus, commonServices), status_(dtmStatus) {
    assembler_ = std::make_unique<CCommandAssembler>(&commonServices, this);
    SetCommunicationOptimizer(std::make_unique<CCommunicationOptimizer>(&selector_, assembler_.get()));
}

void CProfibusCommunicationService::AddDeviceCommunication(CBaseLibraryInterfaces& libraryInterfaces) {
    if (auto* interfaces = dynamic_cast<CProfibusBaselibraryInterfaces*>(&libraryInterfaces)) {
        deviceAccess_ = interfaces->GetDeviceAccess();
        return;
    }
    LogError(L"Wrong interfaces were passed into AddDeviceCommunication.", {});
    notification_.SignalError(TranslateText(L"COMMUNICATION_SERVICE_CORRUPTED_COMMUNICATION_NOT_WORKING"));
}

// --- Commands ---

void CProfibusCommunicationService::ExecuteReadCommand(const CCommandIdentifier& identifier) {
    const CProfibusCommand& command = FindCommand(identifier, CProfibusCommand::Read);
    // Another thread may select another memory at any time; the answer belongs to this one.
    IVirtualMemory& memory = *parameters_.GetSelectedVirtualMemory();
    ExecutePossiblePreReadActions(command, 0);
    Exchange(command, L"Error reading from device.", [&](const Address& address) {
        const std::wstring data = deviceAccess_->ReadFromDevice(address.slot, address.index);
        if (data.empty()) return;
        assembler_->AnalyseHexStringByteArray(data, identifier, memory);
        ExecutePossiblePostReadActions(command, 0);
    });
}

void CProfibusCommunicationService::ExecuteWriteCommand(const CCommandIdentifier& identifier) {
    const CProfibusCommand& command = FindCommand(identifier, CProfibusCommand::Write);
    IVirtualMemory& memory = *parameters_.GetSelectedVirtualMemory();
    ExecutePossiblePreWriteActions(command, 0);
    Exchange(command, L"Error writing to device.", [&](const Address& address) {
        const std::wstring data =
            assembler_->AssembleRequest(identifier.command, identifier.transaction, memory);
        deviceAccess_->WriteToDevice(address.slot, address.index, data);
        ExecutePossiblePostWriteActions(command, 0);
        status_.SetIsModifiedInDevice(true);
    });
}

const CProfibusCommand& CProfibusCommunicationService::FindCommand(const CCommandIdentifier& identifier,
                                                                   LONG direction) {
    const auto* command = dynamic_cast<CProfibusCommand*>(assembler_->FindCommand(identifier.command));
    if (command && command->GetDirection() == direction) return *command;
    const std::wstring message =
        !command ? L"Command to execute is NULL."
        : direction == CProfibusCommand::Read
            ? L"ExecuteReadCommand is called even though it is not a read command."
            : L"ExecuteWriteCommand is called even though it is not a write command.";
    LogError(message, {});
    SignalSyncronizerCommunicationError(CBaseException(FormatSourceLocation(), message, L""));
}

// Does the work with the device. However it fails, the user interfaces hear that the communication has ended.
template <class Work>
void CProfibusCommunicationService::Exchange(const CProfibusCommand& command, const wchar_t* message,
                                             Work work) {
    Address address;
    try {
        if (!deviceAccess_) {
            notification_.SignalError(
                TranslateText(L"COMMUNICATION_SERVICE_CORRUPTED_COMMUNICATION_NOT_WORKING"));
            throw CBaseException(FormatSourceLocation(), L"DeviceAccess is NULL.", L"");
        }
        const CAutoProfibusAccessRelease device(*deviceAccess_);
        if (!device.IsOwned()) throw CBaseException(FormatSourceLocation(), ErrorCode::DtmBusy);
        if (!deviceAccess_->IsConnected()) deviceAccess_->QuickConnect();
        SetIsCommunicating(true);
        address = GetSlotAndIndex(command);
        work(address);
        SetIsCommunicating(false);
    } catch (...) {
        const CBaseException failure = GetCaughtException();
        LogError(message, FormatText(L"%s (ID %d); slot %u index %u",
                                     commonServices_.GetNameLookup()->GetNameForID(command.GetId()),
                                     command.GetId(), address.slot, address.index));
        SignalSyncronizerCommunicationError(failure);
    }
}

// --- The place of a record ---

CProfibusCommunicationService::Address CProfibusCommunicationService::GetSlotAndIndex(
    const CProfibusCommand& command) {
    if (const auto* record = dynamic_cast<const CProfibusCommandSlot*>(&command)) {
        return {record->GetSlot(), record->GetIndex()};
    }
    const auto* record = dynamic_cast<const CProfibusCommandBlock*>(&command);
    if (!record) return {};
    CProfibusBlock* block = blocks_.GetBlock(record->GetBlockId());
    if (!block) throw CBaseException(FormatSourceLocation(), ErrorCode::InvalidIndex);
    if (!block->resolved) {
        const auto place = deviceAccess_->GetBlockAddressFromBlockTypeAndNumber(block->type, block->number);
        block->slot = place.slot;
        block->startIndex = place.startIndex;
        block->resolved = true;
    }
    constexpr ULONG lastIndex = 254;
    const ULONGLONG index = ULONGLONG{block->startIndex} + record->GetRelativeIndex();
    if (index > lastIndex) throw CBaseException(FormatSourceLocation(), ErrorCode::InvalidIndex);
    return {block->slot, static_cast<BYTE>(index)};
}
