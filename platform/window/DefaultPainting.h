#pragma once

#include <optional>

#include "platform/window/Window.h"

// What DefWindowProcW does with the messages about painting; nothing for any other message. For the files of
// this folder only.
std::optional<LRESULT> DefaultPainting(HWND window, UINT message, WPARAM wParam, LPARAM lParam);
