#pragma once

#include <string>

#include "dtm/communication/ChannelBase.h"
#include "interfaces/FdtCommunication.h"

class IChannelRequestHandler;

// The general-purpose FDT channel object of a DTM. It does no work of its own: requests go to the handler,
// decisions to the callback, and its properties (tag, protection) live in the repository of the DTM's data
// set.
class CChannel
    : public CComObjectRoot<CChannelBase, IDispatchImpl<IFdtChannel>, IDispatchImpl<IFdtChannelSubTopology>,
                            IDispatchImpl<IFdtChannelSubTopology2>, IDispatchImpl<IFdtCommunication>,
                            IDispatchImpl<IFdtFunctionBlockData>, IDispatchImpl<IFdtChannelScan>> {
public:
    enum Kind : LONG { SubTopology = 1, Communication = 2, Protectable = 4 };

    // `kind` joins values of Kind. Handler and callback may be null, else they live as long as the owner; the
    // cookie comes back with every call of the handler.
    static IFdtChannelPtr Create(LONG kind, CDTMBase* owner, IChannelRequestHandler* handler,
                                 CChannelCallbackBase* callback, ULONG cookie);

    // IChannelConfiguration
    HRESULT SetParameterXML(BSTR document) override;
    HRESULT GetParameterXML(BSTR* document) override;
    HRESULT IsChannelProtected(VARIANT_BOOL* result) override;
    HRESULT GetChannelKind(LONG* kind) override;
    HRESULT SetChannelId(BSTR id) override;
    HRESULT GetChannelTag(BSTR* tag) override;
    HRESULT SetChannelTag(BSTR tag) override;

    // IFdtChannel
    HRESULT GetChannelPath(BSTR* path) override;
    HRESULT GetChannelParameters(BSTR parameterPath, BSTR protocolId, BSTR* document) override;
    HRESULT SetChannelParameters(BSTR parameterPath, BSTR protocolId, BSTR document,
                                 VARIANT_BOOL* accepted) override;

    // IFdtChannelSubTopology, IFdtChannelSubTopology2, IFdtChannelScan
    HRESULT ScanRequest(BSTR invokeId, VARIANT_BOOL* accepted) override;
    HRESULT ValidateAddChild(BSTR childSystemTag, VARIANT_BOOL* allowed) override;
    HRESULT ValidateRemoveChild(BSTR childSystemTag, VARIANT_BOOL* allowed) override;
    HRESULT OnAddChild(BSTR childSystemTag) override;
    HRESULT OnRemoveChild(BSTR childSystemTag) override;
    HRESULT SetChildrenAddresses(BSTR devices, BSTR* changedDevices) override;
    HRESULT ScanRequest(BSTR invokeId, BSTR request, VARIANT_BOOL* accepted) override;
    HRESULT CancelAction(BSTR invokeId, VARIANT_BOOL* accepted) override;

    // IFdtCommunication
    HRESULT Abort(BSTR abort) override;
    HRESULT ConnectRequest(IFdtCommunicationEvents* events, BSTR invokeId, BSTR protocolId, BSTR request,
                           VARIANT_BOOL* accepted) override;
    HRESULT DisconnectRequest(BSTR invokeId, BSTR request, VARIANT_BOOL* accepted) override;
    HRESULT TransactionRequest(BSTR invokeId, BSTR request, VARIANT_BOOL* accepted) override;
    HRESULT GetSupportedProtocols(BSTR* protocols) override;
    HRESULT SequenceBegin(BSTR sequence, VARIANT_BOOL* accepted) override;
    HRESULT SequenceStart(BSTR sequence, VARIANT_BOOL* accepted) override;
    HRESULT SequenceEnd(BSTR sequence, VARIANT_BOOL* accepted) override;

    // IFdtFunctionBlockData
    HRESULT SetFailSafeData(BSTR document, VARIANT_BOOL* accepted) override;
    HRESULT GetFailSafeData(BSTR functionBlocks, BSTR* document) override;

protected:
    ~CChannel() = default;

    HRESULT InternalQueryInterface(REFIID iid, void** object);

private:
    IChannelRequestHandler& GetHandler() const;  // throws NotInitialized when there is none any more

    bool RequiresSupportedProtocol(const std::wstring& childSystemTag);
    void TellChildChanged(BSTR childSystemTag, bool added);

    void TakeParameters(const std::wstring& protocolId, const IXMLDOMDocument2Ptr& parameters) override;
    bool HasProperties() const { return !id_.empty() && HasOwner(); }
    std::wstring GetPropertyKey(const wchar_t* property) const;
    void StoreProperty(const wchar_t* property, const std::wstring& value);
    void StoreChannelProperties(IXMLDOMDocument2* document);
    void LoadChannelProperties(IXMLDOMDocument2* document);
    bool IsProtected();
    std::wstring GetCurrentParameters();

    LONG kind_ = SubTopology;
    IChannelRequestHandler* handler_ = nullptr;
    ULONG cookie_ = 0;
    IXMLDOMDocument2Ptr parameters_ = MakeParameters();
};
