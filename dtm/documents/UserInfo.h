#pragma once

#include <atomic>
#include <string>

#include "platform/system/Types.h"

// The frame's user, as the document of the frame tells it. Usable from any thread.
class CUserInfo {
public:
    virtual ~CUserInfo() = default;

    // Throws, and keeps the present user, unless the document is valid user information.
    void LoadFromXML(const std::wstring& text);

    LONG GetUserLevel() const;  // a UserLevel; Observer while nothing is known
    // These throw NotInitialized while nothing is known.
    bool IsAdministrator() const;
    bool IsOEMService() const;

private:
    struct Rights {
        LONG userLevel;
        bool isKnown;
        bool isAdministrator;
        bool isOEMService;
    };

    Rights GetKnownRights() const;

    std::atomic<Rights> rights_ = Rights{};
};
