#pragma once

#include "platform/window/FieldControl.h"
#include "platform/window/Theme.h"

// The base of fields with a button that opens a window to choose from: a list, a calendar.
class DropDownField : public FieldControl {
public:
    using FieldControl::FieldControl;

protected:
    // For WM_GETDLGCODE. While the field is open, Return and Escape close it and mean nothing to the dialog.
    static LRESULT KeysItWants(const MSG* message, bool isOpen);
    // Of a window of this height, on the screen: below the field, or above it where the screen ends.
    int TopOfOpened(int height) const;
    // Everything but the text, whose colour is set.
    ControlState PaintField(HDC dc, bool isOpen) const;
};
