#include "interfaces/FdtCommunication.h"

#include "platform/com/Proxy.h"

// The proxies of those interfaces that other threads call.
namespace {

class FdtCommunicationEventsProxy : public com::Proxy<IFdtCommunicationEvents> {
public:
    using Proxy::Proxy;
    HRESULT OnAbort(BSTR communicationReference) override {
        return Call(&IFdtCommunicationEvents::OnAbort, communicationReference);
    }
    HRESULT OnConnectResponse(BSTR invokeId, BSTR response) override {
        return Call(&IFdtCommunicationEvents::OnConnectResponse, invokeId, response);
    }
    HRESULT OnDisconnectResponse(BSTR invokeId, BSTR response) override {
        return Call(&IFdtCommunicationEvents::OnDisconnectResponse, invokeId, response);
    }
    HRESULT OnTransactionResponse(BSTR invokeId, BSTR response) override {
        return Call(&IFdtCommunicationEvents::OnTransactionResponse, invokeId, response);
    }
};

class FdtCommunicationEvents2Proxy : public com::Proxy<IFdtCommunicationEvents2> {
public:
    using Proxy::Proxy;
    HRESULT OnConnectResponse2(BSTR invokeId, BSTR parentVersion, BSTR response) override {
        return Call(&IFdtCommunicationEvents2::OnConnectResponse2, invokeId, parentVersion, response);
    }
};

class FdtCommunicationProxy : public com::Proxy<IFdtCommunication> {
public:
    using Proxy::Proxy;
    HRESULT Abort(BSTR abort) override { return Call(&IFdtCommunication::Abort, abort); }
    HRESULT ConnectRequest(IFdtCommunicationEvents* events, BSTR invokeId, BSTR protocolId, BSTR request,
                           VARIANT_BOOL* accepted) override {
        return Call(&IFdtCommunication::ConnectRequest, events, invokeId, protocolId, request, accepted);
    }
    HRESULT DisconnectRequest(BSTR invokeId, BSTR request, VARIANT_BOOL* accepted) override {
        return Call(&IFdtCommunication::DisconnectRequest, invokeId, request, accepted);
    }
    HRESULT TransactionRequest(BSTR invokeId, BSTR request, VARIANT_BOOL* accepted) override {
        return Call(&IFdtCommunication::TransactionRequest, invokeId, request, accepted);
    }
    HRESULT GetSupportedProtocols(BSTR* protocols) override {
        return Call(&IFdtCommunication::GetSupportedProtocols, protocols);
    }
    HRESULT SequenceBegin(BSTR sequence, VARIANT_BOOL* accepted) override {
        return Call(&IFdtCommunication::SequenceBegin, sequence, accepted);
    }
    HRESULT SequenceStart(BSTR sequence, VARIANT_BOOL* accepted) override {
        return Call(&IFdtCommunication::SequenceStart, sequence, accepted);
    }
    HRESULT SequenceEnd(BSTR sequence, VARIANT_BOOL* accepted) override {
        return Call(&IFdtCommunication::SequenceEnd, sequence, accepted);
    }
};

const com::ProxyRegistration<IFdtCommunicationEvents, FdtCommunicationEventsProxy>
    fdtCommunicationEventsProxy;
const com::ProxyRegistration<IFdtCommunicationEvents2, FdtCommunicationEvents2Proxy>
    fdtCommunicationEvents2Proxy;
const com::ProxyRegistration<IFdtCommunication, FdtCommunicationProxy> fdtCommunicationProxy;

}  // namespace
