#pragma once

#include "platform/window/Window.h"

// Shows a dialog and works on messages until it has ended; its owner is disabled meanwhile. Gives what
// EndDialog was told, or 0 when the dialog was destroyed or the thread is to quit. The dialog is gone then.
std::intptr_t RunModalDialog(HWND dialog);

// To be called by the dialog's own handlers. The dialog goes when they have returned.
BOOL EndDialog(HWND dialog, std::intptr_t result);
