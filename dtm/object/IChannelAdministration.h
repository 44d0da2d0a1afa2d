#pragma once

#include <string>

#include "interfaces/FdtCommunication.h"
#include "platform/com/ComPtr.h"

class CChannelCallbackBase;
class CDTMBase;
class IChannelRequestHandler;

// The DTM's own FDT channel objects.
class IChannelAdministration {
public:
    virtual ~IChannelAdministration() = default;

    virtual void AddChannel(const std::wstring& name, IUnknown* channel) = 0;
    // A new channel object, not yet in the collection; its arguments are those of CChannel::Create.
    virtual IFdtChannelPtr CreateChannel(LONG kind, CDTMBase* owner, IChannelRequestHandler* handler,
                                         CChannelCallbackBase* callback, ULONG cookie) = 0;
    virtual IUnknownPtr GetChannelCollection() = 0;
    virtual void ClearChannels() = 0;
};
