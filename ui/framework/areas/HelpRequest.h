#pragma once

#include "ui/framework/IUIController.h"

// Hands the help key, pressed in an area (WM_HELP), to the edit model: as a request for help on the active
// view, or on `area` while there is none. Without a controller nothing happens.
void ForwardHelpRequest(IUIController* controller, const HELPINFO& area);
