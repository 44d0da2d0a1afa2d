#pragma once

class IContainerServices;

// The DTMs linked below one of the DTM's channels.
class CLinkedDTMListImpl {
public:
    virtual ~CLinkedDTMListImpl() = default;

    void SetOwnerCallback(IContainerServices* containerServices);
};
