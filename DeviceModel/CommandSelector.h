#pragma once

#include <map>

#include "platform/system/Types.h"

class ICommonServices;

struct CCommandIdentifier {
    LONG command = -1;
    LONG transaction = -1;
};

// Knows which command reads and which one writes a parameter. Filled at start-up, then only read.
class CCommandSelector {
public:
    explicit CCommandSelector(ICommonServices* commonServices) : commonServices_(commonServices) {}

    // Where a parameter has several commands the first one holds.
    void RegisterCommand(LONG parameterId, LONG command, LONG transaction, bool write);
    void AddCommandForParameter(LONG parameterId, LONG command, bool write) {
        RegisterCommand(parameterId, command, 0, write);
    }
    bool HasReadCommand(LONG parameterId) const { return readCommands_.contains(parameterId); }
    bool HasWriteCommand(LONG parameterId) const { return writeCommands_.contains(parameterId); }
    // Throws, and logs, for a parameter without command.
    CCommandIdentifier GetCommandIdentifierForParameter(LONG parameterId, bool write) const;

private:
    using Commands = std::map<LONG, CCommandIdentifier>;

    Commands readCommands_;
    Commands writeCommands_;
    ICommonServices* commonServices_;
};
