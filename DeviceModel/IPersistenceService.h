#pragma once

#include <string>

class IPersistence;

// The device model's item of the data set, with the additional items inside it.
class IPersistenceService {
public:
    virtual ~IPersistenceService() = default;

    virtual IPersistence* GetPersistence() = 0;
    // The item stays the caller's. The first one of a name holds.
    virtual void RegisterAdditionalData(IPersistence* item, const std::wstring& name) = 0;
    virtual IPersistence* GetAdditionalData(const std::wstring& name) = 0;  // null for an unknown name
};
