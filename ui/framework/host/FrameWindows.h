#pragma once

#include "platform/atl/SplitterWindow.h"
#include "ui/framework/areas/ActionArea.h"
#include "ui/framework/areas/IdentificationArea.h"
#include "ui/framework/areas/NavigationArea.h"
#include "ui/framework/areas/StatusArea.h"
#include "ui/framework/areas/ToolbarArea.h"

// What stands in a control's window: from top to bottom the identification, the toolbar, the splitter with
// the navigation tree and the present view, the actions and the status bar.
//
// The objects stay when their windows have gone, so a handler that has outlived them does no harm.
struct CFrameWindows {
    CFrameWindows() = default;
    ~CFrameWindows() { Release(); }
    CFrameWindows(const CFrameWindows&) = delete;
    CFrameWindows& operator=(const CFrameWindows&) = delete;

    void Create(HWND control, IUIController& controller, ITextResource& texts);
    void Arrange();  // in the present size of the control's window; nothing before Create
    void Release();  // gives back what the controls of a module share; before the windows go

    CSplitterWindow splitter;
    CNavigationArea navigationArea;
    CStatusArea statusArea;
    CToolbarArea toolbarArea;
    CIdentificationArea identificationArea;
    CActionArea actionArea;

private:
    bool areThere_ = false;
    bool hasToolTipHook_ = false;
};
