#pragma once

#include <string>

#include "platform/xml/Dom.h"

// The frame's user, as the document of the frame tells it.
class CUserInfo {
public:
    virtual ~CUserInfo() = default;

    // Throws, and keeps the present user, unless the document is valid user information.
    void LoadFromXML(const std::wstring& text);

    LONG GetUserLevel();  // a UserLevel; Observer while nothing is known
    // These throw 528 while nothing is known.
    bool IsAdministrator();
    bool IsOEMService();

private:
    bool IsSet(const wchar_t* query);

    IXMLDOMDocument2Ptr document_;
};
