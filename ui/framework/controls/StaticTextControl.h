#pragma once

#include "ui/framework/controls/ControlBase.h"

// A text of several lines, which grows downwards with it.
class CFdtStaticTextControl : public CFdtControlBase {
public:
    CFdtStaticTextControl(ULONG controlId, IApplicationView* view, IUIController* controller)
        : CFdtControlBase(L"FdtStaticTextControl", controlId, view, controller) {}

    void Create() override;
    void SetLabel(const std::wstring& text) override;
};
