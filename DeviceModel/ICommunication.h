#pragma once

#include <string>

#include "DeviceModel/CommandSelector.h"

class CBaseLibraryInterfaces;
class CCommandAssembler;
class ICommunicationOptimizer;
class IOperations;

// One parameter to be read from the device, or written to it with the value that the memory holds.
struct CommunicationRequest {
    enum Kind : LONG { Read = 0, Write = 1 };

    LONG kind = Read;
    LONG parameterId = 0;
};

// Reads and writes single parameters of the selected memory on the device. Called on the command worker only.
class ICommunication {
public:
    virtual ~ICommunication() = default;

    // Both throw on failure, which the frame has been told by then. A parameter that is hidden, or that its
    // handling keeps from being read or written, is passed over.
    virtual void ReadParameter(LONG parameterId) = 0;
    virtual void WriteParameter(LONG parameterId, bool readDependents) = 0;
    virtual void HandleCommunicationRequest(const CommunicationRequest& request) = 0;

    virtual ICommunicationOptimizer* GetCommunicationOptimizer() = 0;  // may be null
    virtual void AddDeviceCommunication(CBaseLibraryInterfaces& libraryInterfaces) = 0;
    virtual void SetOperations(
        IOperations* operations) = 0;  // runs the parameters' actions; stays the caller's
};

// The same a floor lower: whole commands, which carry several parameters.
class ICommandBasedCommunication {
public:
    virtual ~ICommandBasedCommunication() = default;

    virtual CCommandAssembler* GetCommandAssembler() = 0;
    virtual CCommandSelector* GetCommandSelector() = 0;

    // Both throw on failure.
    virtual void ExecuteReadCommand(const CCommandIdentifier& command) = 0;
    virtual void ExecuteWriteCommand(const CCommandIdentifier& command) = 0;

    // These throw for a parameter without command.
    virtual CCommandIdentifier GetReadCommandIdentifier(LONG parameterId) = 0;
    virtual CCommandIdentifier GetWriteCommandIdentifier(LONG parameterId) = 0;
};
