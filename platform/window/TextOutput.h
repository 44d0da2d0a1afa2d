#pragma once

#include <string_view>

#include "platform/window/DeviceContext.h"

// One line in the context's font and colours, from its upper left corner. For the files of this folder only.
void DrawLine(DeviceContext& context, int x, int y, std::wstring_view text);
