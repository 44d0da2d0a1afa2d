/*
 * Takes down the active view's scroll offset, focused window and selection on construction, and
 * Restore puts them back. Construct it before the page is rebuilt, while the old windows still
 * exist. If the focused window is gone by then, its label text leads to the new one.
 */
#include "ui/offline/PagePlace.h"

#include "platform/atl/Window.h"
#include "platform/window/EditMessages.h"
#include "platform/window/Input.h"
#include "ui/framework/IUIController.h"

namespace {

// A row's windows follow each other: label, mark, field.
HWND LabelOf(HWND field) {
    return GetWindow(GetWindow(field, GW_HWNDPREV), GW_HWNDPREV);
}

HWND FindField(HWND page, const std::wstring& label) {
    // With duplicate labels, the first in sibling order wins.
    for (HWND window = GetWindow(page, GW_CHILD); window; window = GetWindow(window, GW_HWNDNEXT)) {
        if (CWindow(LabelOf(window)).GetWindowText() == label) return window;
    }
    return nullptr;
}

}  // namespace

CPagePlace::CPagePlace(IUIController& controller)
    : viewId_(controller.GetActiveViewId()), focus_(GetFocus()) {
    IApplicationView* const view = controller.FindView(viewId_);
    if (!view) return;
    view->GetScrollOffset(&scroll_);
    // Leaving here keeps label_ empty, so Restore won't search for a field.
    if (!IsChild(view->GetWindowHandle(), focus_)) return;
    label_ = CWindow(LabelOf(focus_)).GetWindowText();
    SendMessageW(focus_, EM_GETSEL, reinterpret_cast<WPARAM>(&selectionStart_),
                 reinterpret_cast<LPARAM>(&selectionEnd_));
}

void CPagePlace::Restore(IUIController& controller) const {
    IApplicationView* const view = controller.FindView(viewId_);
    if (view) view->SetScrollOffset(scroll_);
    // A surviving window needs only the focus back, not the stored selection.
    if (IsWindow(focus_)) {
        if (GetFocus() != focus_) SetFocus(focus_);
        return;
    }
    const HWND field = view && !label_.empty() ? FindField(view->GetWindowHandle(), label_) : nullptr;
    if (!field) return;
    SetFocus(field);
    SendMessageW(field, EM_SETSEL, selectionStart_, static_cast<LPARAM>(selectionEnd_));
}
