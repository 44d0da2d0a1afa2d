#pragma once

#include "interfaces/FdtCommunication.h"
#include "interfaces/FdtFrame.h"

// The frame's interfaces, each valid on the calling thread; empty when the frame has not given it.
class IFdtInterfaceAccess {
public:
    virtual ~IFdtInterfaceAccess() = default;

    virtual IFdtCommunicationPtr GetCommunication() = 0;  // the parent channel
    virtual IFdtContainerPtr GetContainer() = 0;
    virtual IDtmEventsPtr GetDtmEvents() = 0;
    virtual IDtmEvents2Ptr GetDtmEvents2() = 0;
    virtual IDtmScanEventsPtr GetScanEvents() = 0;
    virtual IDtmAuditTrailEventsPtr GetAuditTrailEvents() = 0;
};
