#pragma once

#include "interfaces/UserInterface.h"
#include "platform/com/Server.h"

// The COM module of a user interface: its entry points, and what it writes into the registry. The module has
// one in its global variables.
class UserInterfaceModule {
public:
    UserInterfaceModule(const UserInterface& identity,
                        HRESULT (*createClassObject)(REFIID iid, void** object));
    UserInterfaceModule(const UserInterfaceModule&) = delete;
    UserInterfaceModule& operator=(const UserInterfaceModule&) = delete;

private:
    const com::Server server_;
};
