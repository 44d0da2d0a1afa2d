/*
 * Creates dialogs from this module's resources, registering the control host class first.
 */
#include "platform/atl/DialogImpl.h"

#include "platform/window/Resource.h"

HWND CreateModuleDialog(int id, HWND parent, LPARAM parameter) {
    return CreateDialogParamW(AtlAxWinInit(), MAKEINTRESOURCEW(id), parent, parameter);
}
