#pragma once

#include "platform/atl/WindowImpl.h"
#include "ui/framework/controls/ControlBase.h"

// A banner: a text in bold on a green that grows lighter to the right.
class CFdtStaticControl : public CWindowImpl<CFdtStaticControl>, public CFdtControlBase {
public:
    static constexpr CWndClassInfo classInfo{.superclass = L"STATIC"};

    CFdtStaticControl(ULONG controlId, IApplicationView* view, IUIController* controller)
        : CFdtControlBase(L"FdtStaticControl", controlId, view, controller) {}

    void Create() override;

private:
    BOOL ProcessWindowMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam, LRESULT& result,
                              DWORD map) override;
    LRESULT OnPaint(UINT message, WPARAM, LPARAM, BOOL& handled);
};
