#pragma once

#include "interfaces/FdtCommunication.h"

// Does the work behind a channel object: every request of the frame comes here with its arguments unchanged
// and the cookie that the channel was created with. The answer is written before the operation returns; what
// it throws is logged.
class IChannelRequestHandler {
public:
    virtual ~IChannelRequestHandler() = default;

    virtual void ConnectRequest(IFdtCommunicationEvents* events, BSTR invokeId, BSTR protocolId, BSTR request,
                                VARIANT_BOOL* accepted, ULONG cookie) = 0;
    virtual void DisconnectRequest(BSTR invokeId, BSTR request, VARIANT_BOOL* accepted, ULONG cookie) = 0;
    virtual void TransactionRequest(BSTR invokeId, BSTR request, VARIANT_BOOL* accepted, ULONG cookie) = 0;
    virtual void SubTopologyScanRequest(BSTR invokeId, VARIANT_BOOL* accepted, ULONG cookie) = 0;
    virtual void ChannelScanRequest(BSTR invokeId, BSTR request, VARIANT_BOOL* accepted, ULONG cookie) = 0;
    virtual void CancelAction(BSTR invokeId, VARIANT_BOOL* accepted, ULONG cookie) = 0;
    virtual void Abort(BSTR abort, ULONG cookie) = 0;
    virtual void SequenceBegin(BSTR sequence, VARIANT_BOOL* accepted, ULONG cookie) = 0;
    virtual void SequenceEnd(BSTR sequence, VARIANT_BOOL* accepted, ULONG cookie) = 0;
    virtual void SequenceStart(BSTR sequence, VARIANT_BOOL* accepted, ULONG cookie) = 0;
};
