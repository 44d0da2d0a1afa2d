#include "ui/framework/areas/HelpRequest.h"

void ForwardHelpRequest(IUIController* controller, const HELPINFO& area) {
    if (!controller) return;
    IApplicationView* const view = controller->FindView(controller->GetActiveViewId());
    const HWND window = view ? view->GetWindowHandle() : nullptr;
    if (IsWindow(window)) {
        controller->ForwardToModel(view->GetViewId(), GetWindowContextHelpId(window));
    } else {
        controller->ForwardToModel(0, static_cast<DWORD>(area.dwContextId));
    }
}
