#include "platform/atl/EditCommands.h"

#include "platform/window/EditMessages.h"

BOOL CEditCommands::ProcessWindowMessage(HWND edit, UINT message, WPARAM wParam, LPARAM, LRESULT& result,
                                         DWORD) {
    if (message != WM_COMMAND) return FALSE;
    result = 0;
    switch (LOWORD(wParam)) {
        case ID_EDIT_CLEAR_ALL: SendMessageW(edit, EM_SETSEL, 0, -1); [[fallthrough]];
        case ID_EDIT_CLEAR: SendMessageW(edit, WM_CLEAR, 0, 0); return TRUE;
        case ID_EDIT_COPY: SendMessageW(edit, WM_COPY, 0, 0); return TRUE;
        case ID_EDIT_CUT: SendMessageW(edit, WM_CUT, 0, 0); return TRUE;
        case ID_EDIT_PASTE: SendMessageW(edit, WM_PASTE, 0, 0); return TRUE;
        case ID_EDIT_SELECT_ALL: SendMessageW(edit, EM_SETSEL, 0, -1); return TRUE;
        case ID_EDIT_UNDO: SendMessageW(edit, EM_UNDO, 0, 0); return TRUE;
        default: return FALSE;
    }
}
