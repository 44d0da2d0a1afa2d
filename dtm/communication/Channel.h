#pragma once

#include "interfaces/FdtCommunication.h"

class CChannelCallbackBase;
class CDTMBase;
class IChannelRequestHandler;

// The general-purpose FDT channel object of a DTM.
class CChannel {
public:
    static IFdtChannelPtr Create(LONG kind, CDTMBase* owner, IChannelRequestHandler* handler,
                                 CChannelCallbackBase* callback, ULONG cookie);
};
