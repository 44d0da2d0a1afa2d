#pragma once

#include "platform/window/Gdi.h"

// The picture of a window as a person sees it: with its frame and with the windows in it over each other.
// Whatever is invalid is painted first.

HBITMAP CopyWindowPicture(HWND window);  // a new bitmap; null for a dead window
BOOL SaveWindowAsPng(HWND window, const std::wstring& path);
