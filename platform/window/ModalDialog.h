#pragma once

#include "platform/window/Window.h"

// Shows a dialog over the middle of its owner and works on messages until it has ended; the owner is disabled
// meanwhile. Gives what EndDialog was told; 0 when the dialog was destroyed, the thread is to quit or the
// screen has gone away. The dialog is gone then.
std::intptr_t RunModalDialog(HWND dialog);

// To be called by the dialog's own handlers. The dialog goes when they have returned.
BOOL EndDialog(HWND dialog, std::intptr_t result);
