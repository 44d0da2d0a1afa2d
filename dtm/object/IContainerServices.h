#pragma once

#include <string>
#include <vector>

#include "interfaces/FdtFrame.h"
#include "platform/com/ComPtr.h"

// The frame's services for the parts of a DTM object. Usable from any thread; no lock may be held that the
// frame needs while it serves the call.
class IContainerServices {
public:
    virtual ~IContainerServices() = default;

    // These answer whether the frame did it; failures are logged.
    virtual bool OpenActiveXRequest(const std::wstring& functionCall) = 0;
    // Decoupled: asked later, from the frame's thread.
    virtual bool CloseActiveXRequest(const std::wstring& invokeId, bool decoupled) = 0;
    // The frame's bare calls. Everybody else takes the counted lock of CPersistenceManager, which makes them.
    virtual bool LockDataSet() = 0;
    virtual bool UnlockDataSet() = 0;

    // Another DTM of the project, or empty. It is handed back with ReleaseDTMForSystemTag.
    virtual IUnknownPtr GetDTMForSystemTag(const std::wstring& systemTag) = 0;
    virtual bool ReleaseDTMForSystemTag(const std::wstring& systemTag) = 0;

    virtual bool IsProtocolRequired(const std::wstring& childSystemTag, const std::wstring& protocolId) = 0;
    // Appends the system tags of the DTMs below that channel.
    virtual void GetLinkedDTMs(const std::wstring& systemTag, const std::wstring& channelPath,
                               std::vector<std::wstring>& systemTags) = 0;

    // The frame's answer document, or an empty text.
    virtual std::wstring UserDialog(const std::wstring& message) = 0;
    virtual IFdtContainerPtr GetContainer() = 0;

    // The DTMs below one of the DTM's own channels; these throw on every failure.
    virtual void GetChildren(const std::wstring& channelName, std::vector<std::wstring>& systemTags) = 0;
    virtual void DeleteChild(const std::wstring& channelName, const std::wstring& childSystemTag) = 0;
    virtual std::wstring CreateChild(const std::wstring& channelName, const std::wstring& description) = 0;
};
