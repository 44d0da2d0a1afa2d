#pragma once

#include <string>

#include "platform/window/Gdi.h"
#include "ui/framework/IInternalUpdateUI.h"

// What the user interface belongs to: three lines of text between the picture of the device and the maker's
// logo. Pictures are made to fit. One that cannot be loaded leaves its place empty; no bitmap at all changes
// nothing.
class IIdentificationArea : public IInternalUpdateUI {
public:
    virtual void SetLine1(const std::wstring& text) = 0;
    virtual void SetLine2(const std::wstring& text) = 0;
    virtual void SetLine3(const std::wstring& text) = 0;

    virtual void SetDeviceImage(HBITMAP bitmap) = 0;  // copied, as the logo is
    virtual void SetDeviceImageFromResource(int resourceId) = 0;
    virtual void SetDeviceImageFromFile(const std::wstring& path) = 0;
    virtual void SetLogo(HBITMAP bitmap) = 0;
    virtual void SetLogoFromResource(int resourceId) = 0;
    virtual void SetLogoFromFile(const std::wstring& path) = 0;
};
