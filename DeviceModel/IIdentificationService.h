#pragma once

#include <string>

// Finds out whether the connected device is the one that the DTM is made for.
class IIdentificationService {
public:
    virtual ~IIdentificationService() = default;

    // On the command worker; connects first. Nothing is thrown.
    virtual bool IdentifyDevice() = 0;
    virtual std::wstring GetErrorText() = 0;  // why the last check failed, for the user
};
