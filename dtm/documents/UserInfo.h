#pragma once

#include <string>

#include "platform/system/Types.h"

// The frame's user, from the document that the frame hands over.
class CUserInfo {
public:
    virtual ~CUserInfo() = default;

    // Validated, and of the right namespace, or else the held document stays and this throws.
    void LoadFromXML(const std::wstring& text);
    LONG GetUserLevel();  // a UserLevel
};
