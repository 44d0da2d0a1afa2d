#pragma once

#include <map>
#include <string>

#include "dtm/communication/ChannelBase.h"

// An item of the device's cyclic data as an FDT channel: it tells where the value stands on the bus, and
// transfers nothing.
//
// It has a parameter document for each protocol, and a default one of the basic channel schema, which follows
// the tag of the others. Whether the frame has assigned the channel (its protection) and the frame's own tag
// are common to all. Tag, protection and frame's tag are stored with the data set, for each document under
// "ChannelProperty::<channel id>::<protocol id or "default">::<attribute>".
class CProfibusProcessChannel : public CComObjectRoot<CChannelBase, IDispatchImpl<IFdtChannel>> {
public:
    // The properties of a document as they are stored; empty where nothing is.
    struct StoredProperties {
        std::wstring tag;
        std::wstring protection;
        std::wstring frameTag;
    };
    static constexpr wchar_t defaultDocument[] = L"default";
    static StoredProperties ReadStoredProperties(IRepository& repository, const std::wstring& channelId,
                                                 const std::wstring& protocolId);

    // The callback may be null, else it lives as long as the owner.
    void Init(CDTMBase* owner, CChannelCallbackBase* callback) { SetOwner(owner, callback); }
    // A document that the DTM has made, for a protocol that was added. False when it is refused.
    bool InternalSetChannelParameters(const std::wstring& protocolId, const std::wstring& document);
    void StoreDefaultTag(const std::wstring& newTag);  // in place of the one that such a document has brought

    // IChannelConfiguration
    HRESULT SetParameterXML(BSTR document) override;
    HRESULT GetParameterXML(BSTR* document) override;
    HRESULT IsChannelProtected(VARIANT_BOOL* result) override;
    HRESULT GetChannelKind(LONG* kind) override;
    HRESULT SetChannelId(BSTR id) override;
    HRESULT GetChannelTag(BSTR* channelTag) override;
    HRESULT SetChannelTag(BSTR channelTag) override;

    // IFdtChannel
    HRESULT GetChannelPath(BSTR* path) override;
    HRESULT GetChannelParameters(BSTR parameterPath, BSTR protocolId, BSTR* document) override;
    HRESULT SetChannelParameters(BSTR parameterPath, BSTR protocolId, BSTR document,
                                 VARIANT_BOOL* accepted) override;

protected:
    CProfibusProcessChannel();
    ~CProfibusProcessChannel() = default;

private:
    // As it was taken, in UTF-8: a DTM has many of them, and is seldom asked for one. What the channel itself
    // keeps, here and below, is put into it then.
    struct ParameterDocument {
        std::string text;
        std::wstring tag;
    };

    static std::wstring GetPropertyKey(const std::wstring& channelId, const std::wstring& protocolId,
                                       const Property& property);

    bool HasProperties() const { return !id_.empty() && HasOwner(); }
    static IXMLDOMDocument2Ptr LoadParameters(const std::wstring& text, bool againstSchema);
    // A protected channel takes no document but one that ends the protection. Throws for a protection that is
    // neither on nor off.
    bool IsRefusedByProtection(IXMLDOMDocument2* parameters) const;
    IXMLDOMDocument2Ptr CheckParameters(const std::wstring& text) override;
    void TakeParameters(const std::wstring& protocolId, const IXMLDOMDocument2Ptr& parameters) override;
    static ParameterDocument MakeDocument(IXMLDOMDocument2* parameters);
    void StoreChannelProperties(const std::wstring& protocolId);
    std::wstring GetDocument(const std::wstring& protocolId) const;

    std::map<std::wstring, ParameterDocument> documents_;  // by protocol id
    std::wstring versionName_;                             // of the default document
    bool protected_ = false;
    std::wstring frameTag_;
};
