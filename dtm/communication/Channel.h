#pragma once

#include <memory>
#include <string>

#include "dtm/object/Answers.h"
#include "dtm/runtime/ErrorCode.h"
#include "interfaces/FdtCommunication.h"
#include "interfaces/NorvixSatellite.h"
#include "platform/com/Object.h"
#include "platform/xml/Dom.h"

class CChannelCallbackBase;
class CDTMBase;
class IChannelRequestHandler;
class IRepository;

// The general-purpose FDT channel object of a DTM. It does no work of its own: requests go to the handler,
// decisions to the callback, and its properties (tag, protection) live in the repository of the DTM's data
// set.
//
// The frame may keep a channel longer than its DTM lives; what needs the DTM then fails like an uninitialised
// channel.
class CChannel
    : public CComObjectRoot<IDispatchImpl<IChannelConfiguration>, IDispatchImpl<IFdtChannel>,
                            IDispatchImpl<IFdtChannelSubTopology>, IDispatchImpl<IFdtChannelSubTopology2>,
                            IDispatchImpl<IFdtCommunication>, IDispatchImpl<IFdtFunctionBlockData>,
                            IDispatchImpl<IFdtChannelScan>> {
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
    HRESULT GetChannelId(BSTR* id) override;
    HRESULT SetChannelId(BSTR id) override;
    HRESULT GetChannelTag(BSTR* tag) override;
    HRESULT SetChannelTag(BSTR tag) override;
    HRESULT GetSupportedProtocolsXML(BSTR* document) override;
    HRESULT AddSupportedProtocol(BSTR protocolId, BSTR protocolName) override;
    HRESULT Reserved1(BSTR, BSTR, BSTR, BSTR, BSTR*) override { return E_NOTIMPL; }
    HRESULT Reserved2(BSTR, BSTR*) override { return E_NOTIMPL; }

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
    CChannel();
    ~CChannel() = default;

    HRESULT InternalQueryInterface(REFIID iid, void** object);

private:
    using Place = std::source_location;

    static HRESULT ResultOf(ErrorCode code);

    // These throw 528 when there is none any more.
    CDTMBase& GetOwner() const;
    IChannelRequestHandler& GetHandler() const;
    CChannelCallbackBase* GetCallback() const;  // null without one
    std::wstring GetOwnerTag() const;
    IUnknownPtr HoldOwner() const;  // empty when there is none

    // As in dtm/object/Answers.h. The frame may release the DTM in the middle of the work, so it is held
    // meanwhile.
    template <class Work>
    HRESULT AnswerFlag(VARIANT_BOOL* flag, Work work, const Place& place = Place::current()) {
        const IUnknownPtr owner = HoldOwner();
        return ::AnswerFlag(GetOwnerTag(), flag, work, place);
    }
    template <class Work>
    HRESULT AnswerText(BSTR* text, Work work, const Place& place = Place::current()) {
        const IUnknownPtr owner = HoldOwner();
        return ::AnswerText(GetOwnerTag(), text, work, place);
    }
    template <class Work>
    bool LogFailures(Work work, const Place& place = Place::current()) {
        const IUnknownPtr owner = HoldOwner();
        return ::LogFailures(GetOwnerTag(), work, place);
    }

    IRepository& GetRepository() const;

    bool IsProtocolSupported(const std::wstring& protocolId);
    bool RequiresSupportedProtocol(const std::wstring& childSystemTag);
    void TellChildChanged(BSTR childSystemTag, bool added);

    static IXMLDOMDocument2Ptr MakeParameters();  // of a channel that has nothing yet
    bool HasProperties() const;                   // it has an id, and its DTM is still there
    std::wstring GetPropertyKey(const wchar_t* property) const;
    void StoreProperty(const wchar_t* property, const std::wstring& value);
    void StoreChannelProperties(IXMLDOMDocument2* document);
    void LoadChannelProperties(IXMLDOMDocument2* document);
    bool IsProtected();
    std::wstring GetCurrentParameters();

    LONG kind_ = SubTopology;
    std::wstring id_;
    std::weak_ptr<void> ownerLifetime_;
    CDTMBase* owner_ = nullptr;
    IChannelRequestHandler* handler_ = nullptr;
    CChannelCallbackBase* callback_ = nullptr;
    ULONG cookie_ = 0;
    IXMLDOMDocument2Ptr parameters_;
    IXMLDOMDocument2Ptr protocols_;
};
