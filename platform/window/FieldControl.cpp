/*
 * Redraws a control with its frame when focus or enabling changes, and paints a frame line in the
 * colour of that state.
 */
#include "platform/window/FieldControl.h"

#include "platform/window/DefaultPainting.h"
#include "platform/window/Painting.h"
#include "platform/window/Theme.h"

LRESULT FieldControl::OnMessage(UINT message, WPARAM wParam, LPARAM lParam) {
    switch (message) {
        case WM_SETFOCUS:
        case WM_KILLFOCUS:
        case WM_ENABLE:
            // RDW_FRAME is what brings WM_NCPAINT, where the colour is chosen.
            RedrawWindow(window_, nullptr, nullptr, RDW_INVALIDATE | RDW_ERASE | RDW_FRAME);
            return Control::OnMessage(message, wParam, lParam);
        case WM_NCPAINT:
            Control::OnMessage(message, wParam, lParam);
            // Drawn after the base class, which would otherwise paint over it.
            DrawFrameLine(window_, FrameColor(StateOf(window_)));
            return 0;
        default: return Control::OnMessage(message, wParam, lParam);
    }
}
