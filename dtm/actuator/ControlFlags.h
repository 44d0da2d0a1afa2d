#pragma once

#include "platform/system/Types.h"

class ICommunication;
class IVirtualMemory;

// One record of the actuator holds the flags that clear its log and its contactor counts, and the relay
// outputs. Each write sends all of them, as the online data set has them.

// Whether the parameter stands in that record.
bool IsControlFlag(LONG parameterId);
// Writes a parameter of that record, and nothing else with it: no other flag clears something, and the other
// relays stay as the actuator has them. Throws when it fails; a flag that clears is 0 afterwards in any case.
void WriteControlFlag(IVirtualMemory& online, ICommunication& communication, LONG parameterId);
