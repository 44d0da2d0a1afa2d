#pragma once

#include "DeviceModel/CommunicationService.h"
#include "DeviceModel/Profibus/ProfibusBlockStore.h"

class CProfibusCommand;
class CProfibusPAUtilities;

// Exchanges the commands with the device as records of DP-V1. It connects when there is no connection.
class CProfibusCommunicationService : public CCommunicationService {
public:
    CProfibusCommunicationService(IParameters& parameters, IDTMNotification& notification,
                                  IDTMStatus& dtmStatus, ICommonServices& commonServices);

    // Without it no command can be executed.
    void AddDeviceCommunication(CBaseLibraryInterfaces& libraryInterfaces) override;
    CProfibusPAUtilities* GetDeviceAccess() const { return deviceAccess_; }

    void ExecuteReadCommand(const CCommandIdentifier& identifier) override;
    void ExecuteWriteCommand(const CCommandIdentifier& identifier) override;

    CProfibusBlockStore* GetBlockStore() { return &blocks_; }

private:
    struct Address {
        BYTE slot = 0;
        BYTE index = 0;
    };

    const CProfibusCommand& FindCommand(const CCommandIdentifier& identifier, LONG direction);
    // Throws InvalidIndex for an unknown block, and for an index that a slot does not have.
    Address GetSlotAndIndex(const CProfibusCommand& command);
    template <class Work>
    void Exchange(const CProfibusCommand& command, const wchar_t* message, Work work);

    IDTMStatus& status_;
    CProfibusPAUtilities* deviceAccess_ = nullptr;
    CProfibusBlockStore blocks_;
};
