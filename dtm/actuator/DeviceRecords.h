#pragma once

#include <string>

#include "dtm/runtime/BinaryData.h"
#include "platform/system/Types.h"

class CProfibusPAUtilities;

// Connects when there is no connection; throws "No connection" when there is still none.
void RequireConnection(CProfibusPAUtilities& device);
// A record's bytes; throws NotSupported when there are fewer than that.
CBinaryData ReadRecord(CProfibusPAUtilities& device, BYTE slot, BYTE index, ULONG smallestSize);
