#pragma once

#include "platform/window/Input.h"

struct Hit {
    HWND window = nullptr;
    LRESULT code = HTNOWHERE;  // the part of it: HTCLIENT or one of its frame
};

// The window of this thread under a point of the screen: in `topLevel`, or in the highest one there when that
// is null.
Hit HitTest(HWND topLevel, POINT point);
