#pragma once

#include "platform/atl/OwnedHandles.h"
#include "platform/atl/WindowImpl.h"
#include "ui/framework/controls/ControlBase.h"

// An etched line in the middle of its window.
class CSeparator : public CWindowImpl<CSeparator> {
private:
    BOOL ProcessWindowMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam, LRESULT& result,
                              DWORD map) override;
    LRESULT OnPaint(UINT message, WPARAM, LPARAM, BOOL& handled);
};

// A heading in bold, with a line from its end to the end of the column.
class CFdtCaptionControl : public CFdtControlBase {
public:
    CFdtCaptionControl(ULONG controlId, IApplicationView* view, IUIController* controller)
        : CFdtControlBase(L"FdtCaptionControl", controlId, view, controller) {}

    void Create() override;
    void SetLabel(const std::wstring& text) override;
    void SetColumnWidth(int width) override;

private:
    void PlaceSeparator();

    GdiObjectPtr font_;
    CSeparator separator_;
};
