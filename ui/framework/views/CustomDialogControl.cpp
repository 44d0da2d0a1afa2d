#include "ui/framework/views/CustomDialogControl.h"

#include "platform/atl/Window.h"

CFdtCustomDialogControl::CFdtCustomDialogControl(ULONG controlId, IApplicationView* view,
                                                 IUIController* controller, LONG popupId)
    : controlId_(controlId), view_(view), controller_(controller), popupId_(popupId) {
    SetView(view);
}

void CFdtCustomDialogControl::Create() {
    IPopup* const popup = FindPopup();
    if (!popup) return;
    popup->Open();
    ShowWindow(popup->GetWindowHandle(), SW_SHOW);
}

void CFdtCustomDialogControl::Destroy() {
    if (IPopup* const popup = FindPopup()) popup->Close();
}

void CFdtCustomDialogControl::SetView(IApplicationView* view) {
    if (IPopup* const popup = FindPopup()) popup->SetView(view);
}

void CFdtCustomDialogControl::Initialize() {
    if (place_) MoveTo(place_->x, place_->y);
}

void CFdtCustomDialogControl::SetHostWindow(HWND window) {
    if (IPopup* const popup = FindPopup()) popup->SetHostWindow(window);
}

// --- its place ---

SIZE CFdtCustomDialogControl::GetSize() {
    IPopup* const popup = FindPopup();
    RECT rect;
    if (!popup || !GetWindowRect(popup->GetWindowHandle(), &rect)) return {};
    return {rect.right - rect.left, rect.bottom - rect.top};
}

POINT CFdtCustomDialogControl::GetPosition() {
    IPopup* const popup = FindPopup();
    RECT rect;
    if (!popup || !GetWindowRect(popup->GetWindowHandle(), &rect)) return {};
    POINT corner{rect.left, rect.top};
    CWindow(view_->GetWindowHandle()).ScreenToClient(&corner);
    return corner;
}

void CFdtCustomDialogControl::MoveTo(int x, int y) {
    IPopup* const popup = FindPopup();
    if (!popup) return;
    POINT corner{x, y};
    CWindow(view_->GetWindowHandle()).ClientToScreen(&corner);
    SetWindowPos(popup->GetWindowHandle(), nullptr, corner.x, corner.y, 0, 0,
                 SWP_NOSIZE | SWP_NOZORDER | SWP_NOACTIVATE);
}
