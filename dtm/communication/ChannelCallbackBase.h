#pragma once

#include <string>

class CDTMProxy;
class CDtmDeviceList;

// What the owner of a channel object decides about its children and parameters, in the middle of the frame's
// call. What it throws is logged.
class CChannelCallbackBase {
public:
    virtual ~CChannelCallbackBase() = default;

    // A parameter document, an empty text for no answer, or "UNSUPPORTED" for a protocol that is not served.
    virtual std::wstring OnGetChannelParameters(const std::wstring& channelId,
                                                const std::wstring& protocolId) {
        return {};
    }
    virtual bool OnSetChannelParameters(const std::wstring& channelId, const std::wstring& protocolId,
                                        const std::wstring& document) {
        return true;
    }
    virtual void OnChildChanged(const std::wstring& channelId, CDTMProxy& child, bool added) {}
    virtual bool OnValidateChild(const std::wstring& channelId, CDTMProxy& child, bool add) { return true; }
    virtual void OnSetChildrenAddresses(const std::wstring& channelId, CDtmDeviceList& devices) {}
};
