#pragma once

#include <map>
#include <memory>

#include "DeviceModel/Command.h"

class ICommonServices;

// The commands of a device model by their ids. Filled at start-up, then only read.
class CCommandStore {
public:
    explicit CCommandStore(ICommonServices* commonServices) : commonServices_(commonServices) {}

    // The first command of an id stays. Its name becomes known to the name lookup, where the ids of commands
    // begin at 30000.
    void AddCommand(std::unique_ptr<CCommand> command, LONG id);
    CCommand* FindCommand(LONG id) const;  // null for an unknown id
    void RemoveCommand(LONG id) { commands_.erase(id); }

private:
    std::map<LONG, std::unique_ptr<CCommand>> commands_;
    ICommonServices* commonServices_;
};
