#pragma once

#include "platform/com/ComPtr.h"
#include "platform/com/Variant.h"

// The channels through which DTMs reach their devices, and the answers that come back.

// Takes the answers to the requests of one connection. `communicationReference` names the connection.
struct IFdtCommunicationEvents : IDispatch {
    static constexpr GUID iid = "036D1485-387B-11D4-86E1-00E0987270B9"_guid;
    using Parent = IDispatch;

    virtual HRESULT OnAbort(BSTR communicationReference) = 0;
    virtual HRESULT OnConnectResponse(BSTR invokeId, BSTR response) = 0;
    virtual HRESULT OnDisconnectResponse(BSTR invokeId, BSTR response) = 0;
    virtual HRESULT OnTransactionResponse(BSTR invokeId, BSTR response) = 0;
};

// A channel of FDT 1.2.1 answers a connect request here when the sink offers this interface.
struct IFdtCommunicationEvents2 : IDispatch {
    static constexpr GUID iid = "FC389FDB-4772-404C-B290-37EB7B5B6484"_guid;
    using Parent = IDispatch;

    virtual HRESULT OnConnectResponse2(BSTR invokeId, BSTR parentVersion, BSTR response) = 0;
};

// Each request is answered later, or even before it returns, through the sink of its connection.
struct IFdtCommunication : IDispatch {
    static constexpr GUID iid = "9D4E39B3-6893-4C9A-B61B-1BFA4142BA9B"_guid;
    using Parent = IDispatch;

    virtual HRESULT Abort(BSTR abort) = 0;
    virtual HRESULT ConnectRequest(IFdtCommunicationEvents* events, BSTR invokeId, BSTR protocolId,
                                   BSTR request, VARIANT_BOOL* accepted) = 0;
    virtual HRESULT DisconnectRequest(BSTR invokeId, BSTR request, VARIANT_BOOL* accepted) = 0;
    virtual HRESULT TransactionRequest(BSTR invokeId, BSTR request, VARIANT_BOOL* accepted) = 0;
    virtual HRESULT GetSupportedProtocols(BSTR* protocols) = 0;
    virtual HRESULT SequenceBegin(BSTR sequence, VARIANT_BOOL* accepted) = 0;
    virtual HRESULT SequenceStart(BSTR sequence, VARIANT_BOOL* accepted) = 0;
    virtual HRESULT SequenceEnd(BSTR sequence, VARIANT_BOOL* accepted) = 0;
};

struct IFdtChannel : IDispatch {
    static constexpr GUID iid = "036D1488-387B-11D4-86E1-00E0987270B9"_guid;
    using Parent = IDispatch;

    virtual HRESULT GetChannelPath(BSTR* path) = 0;
    virtual HRESULT GetChannelParameters(BSTR parameterPath, BSTR protocolId, BSTR* document) = 0;
    virtual HRESULT SetChannelParameters(BSTR parameterPath, BSTR protocolId, BSTR document,
                                         VARIANT_BOOL* accepted) = 0;
};

// The channels of a DTM, in the order in which it made them.
struct IFdtChannelCollection : IDispatch {
    static constexpr GUID iid = "42882361-95D5-4124-83FB-D323BE9C93AE"_guid;
    using Parent = IDispatch;

    virtual HRESULT GetCount(LONG* count) = 0;
    // `index` is a name, or a position counted from 1.
    virtual HRESULT GetItem(VARIANT index, IUnknown** item) = 0;
};

// The DTMs below a channel.
struct IFdtChannelSubTopology : IDispatch {
    static constexpr GUID iid = "21E1451D-40DC-43D1-B9E1-C311B784DE4E"_guid;
    using Parent = IDispatch;

    virtual HRESULT ScanRequest(BSTR invokeId, VARIANT_BOOL* accepted) = 0;
    virtual HRESULT ValidateAddChild(BSTR childSystemTag, VARIANT_BOOL* allowed) = 0;
    virtual HRESULT ValidateRemoveChild(BSTR childSystemTag, VARIANT_BOOL* allowed) = 0;
    virtual HRESULT OnAddChild(BSTR childSystemTag) = 0;
    virtual HRESULT OnRemoveChild(BSTR childSystemTag) = 0;
};

struct IFdtChannelSubTopology2 : IDispatch {
    static constexpr GUID iid = "60543018-A2A2-44D7-AD23-3FD6D061781C"_guid;
    using Parent = IDispatch;

    virtual HRESULT SetChildrenAddresses(BSTR devices, BSTR* changedDevices) = 0;
};

struct IFdtChannelScan : IDispatch {
    static constexpr GUID iid = "5495EE0E-5782-4A9D-AC97-589DA3513AEC"_guid;
    using Parent = IDispatch;

    virtual HRESULT ScanRequest(BSTR invokeId, BSTR request, VARIANT_BOOL* accepted) = 0;
    virtual HRESULT CancelAction(BSTR invokeId, VARIANT_BOOL* accepted) = 0;
};

struct IFdtFunctionBlockData : IDispatch {
    static constexpr GUID iid = "8B3878A1-37D8-4FA7-A6C5-B336A44157B6"_guid;
    using Parent = IDispatch;

    virtual HRESULT SetFailSafeData(BSTR document, VARIANT_BOOL* accepted) = 0;
    virtual HRESULT GetFailSafeData(BSTR functionBlocks, BSTR* document) = 0;
};

using IFdtCommunicationEventsPtr = _com_ptr_t<IFdtCommunicationEvents>;
using IFdtCommunicationEvents2Ptr = _com_ptr_t<IFdtCommunicationEvents2>;
using IFdtCommunicationPtr = _com_ptr_t<IFdtCommunication>;
using IFdtChannelPtr = _com_ptr_t<IFdtChannel>;
using IFdtChannelCollectionPtr = _com_ptr_t<IFdtChannelCollection>;
using IFdtChannelSubTopologyPtr = _com_ptr_t<IFdtChannelSubTopology>;
using IFdtChannelSubTopology2Ptr = _com_ptr_t<IFdtChannelSubTopology2>;
using IFdtChannelScanPtr = _com_ptr_t<IFdtChannelScan>;
using IFdtFunctionBlockDataPtr = _com_ptr_t<IFdtFunctionBlockData>;
