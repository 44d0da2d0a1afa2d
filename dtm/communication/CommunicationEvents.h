#pragma once

#include "platform/com/Bstr.h"

// The answers of the parent channel inside the DTM. They arrive on the communication thread.
class _IFdtCommunicationEvents {
public:
    virtual ~_IFdtCommunicationEvents() = default;

    virtual void OnAbort(const _bstr_t& communicationReference) = 0;
    virtual void OnConnectResponse(const _bstr_t& invokeId, const _bstr_t& response) = 0;
    virtual void OnDisconnectResponse(const _bstr_t& invokeId, const _bstr_t& response) = 0;
    virtual void OnTransactionResponse(const _bstr_t& invokeId, const _bstr_t& response) = 0;
};

// With the connect answer of FDT 1.2.1, which tells the parent's version.
class _IFdtCommunicationEvents2 : public _IFdtCommunicationEvents {
public:
    virtual void OnConnectResponse2(const _bstr_t& invokeId, const _bstr_t& parentVersion,
                                    const _bstr_t& response) = 0;
};
