#pragma once

#include <string>

#include "platform/window/Image.h"
#include "platform/window/ToolTipMessages.h"
#include "ui/framework/IInternalUpdateUI.h"
#include "ui/framework/IWindowVisibility.h"

namespace ToolbarButton {
enum : LONG { PressedToggle, Toggle, Command, Disabled };
}

// The buttons that user interfaces have there: one shows and hides the navigation tree.
enum : LONG { ACTION_NAVIGATION = 10, ACTION_PRINT = 11 };

// The small buttons above the view. A click sends a CActionEvent with the button's command id. The picture is
// 16 x 16, the text a tool tip; a button whose picture cannot be loaded is not added.
class IToolbarArea : public IInternalUpdateUI, public IWindowVisibility {
public:
    virtual HWND GetWindowHandle() = 0;

    // `kind` is a ToolbarButton.
    virtual void AddButtonIcon(LONG commandId, HICON icon, LONG kind, const std::wstring& text) = 0;
    virtual void AddButtonResourceBitmap(LONG commandId, int resourceId, LONG kind,
                                         const std::wstring& text) = 0;
    virtual void AddButtonFileBitmap(LONG commandId, const std::wstring& path, LONG kind,
                                     const std::wstring& text) = 0;
    virtual void AddSeparator() = 0;
    virtual void RemoveButton(LONG commandId) = 0;
    virtual void EnableButton(LONG commandId, bool enable) = 0;

    // Answers TTN_GETDISPINFOW; false when there is no text.
    virtual bool GetButtonToolTip(LONG commandId, NMTTDISPINFOW* request) = 0;
};
