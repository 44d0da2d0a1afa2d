#pragma once

#include <string>

#include "platform/atl/OwnedHandles.h"

// Null when there is none or it cannot be read. A size of 0 is the picture's own.
GdiObjectPtr LoadBitmapFile(const std::wstring& path, SIZE size = {});
GdiObjectPtr LoadBitmapResource(int id, SIZE size = {});  // of the user interface's module

// The size of a bitmap, made smaller in proportion when it is higher than this. Empty for none.
SIZE GetFittingSize(HBITMAP bitmap, int maxHeight);
