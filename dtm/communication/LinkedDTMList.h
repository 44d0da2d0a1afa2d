#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/system/Types.h"

class CLinkedDTM;
class IContainerServices;

// The child DTMs below one of the DTM's channels, in the order of the frame's answer.
class CLinkedDTMListImpl {
public:
    CLinkedDTMListImpl();
    ~CLinkedDTMListImpl();

    void SetOwnerCallback(IContainerServices* containerServices) { containerServices_ = containerServices; }

    // Asks the frame anew. A child that cannot be read is left out. Throws ProtocolNotSupported for a
    // protocol whose bus is not known.
    void Refresh(const std::wstring& systemTag, const std::wstring& channelPath,
                 const std::wstring& protocolId);
    void Clear();

    LONG GetSize() const { return static_cast<LONG>(entries_.size()); }
    CLinkedDTM& GetAt(LONG index);  // throws InvalidIndex

private:
    IContainerServices* containerServices_ = nullptr;
    std::vector<std::unique_ptr<CLinkedDTM>> entries_;
};
