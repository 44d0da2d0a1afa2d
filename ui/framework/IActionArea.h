#pragma once

#include <string>

#include "platform/window/Gdi.h"
#include "ui/framework/IInternalUpdateUI.h"
#include "ui/framework/IWindowVisibility.h"

// The buttons below the view, and a logo beside them. A click sends a CActionEvent. An id belongs to one
// button; what names an id without a button changes nothing.
class IActionArea : public IInternalUpdateUI, public IWindowVisibility {
public:
    virtual HWND GetWindowHandle() = 0;

    // Left-aligned buttons stand from the left in the order of adding, the others end at the right with the
    // last one. False when the id is taken. The text is shown as it is, with each "&".
    virtual bool AddAction(LONG actionId, const std::wstring& text, bool leftAligned) = 0;
    virtual bool AddActionAt(LONG actionId, const std::wstring& text, bool leftAligned,
                             const RECT& place) = 0;  // of this size
    virtual bool RemoveAction(LONG actionId) = 0;
    virtual void RemoveAllActions() = 0;

    virtual void EnableAction(LONG actionId, bool enable) = 0;
    virtual void EnableAll(bool enable) = 0;
    virtual bool SetActionText(const std::wstring& text, LONG actionId) = 0;

    virtual bool SetLogoBitmap(const std::wstring& path) = 0;  // false when it cannot be loaded
    virtual bool SetLogoText(const std::wstring& text, const LOGFONTW& font, COLORREF color) = 0;
};
