#pragma once

#include <memory>

#include "platform/window/Surface.h"
#include "platform/window/Window.h"

// The pictures of windows. Each holds the whole window, from the corner of its frame; only the window's own
// thread uses it. For the files of this folder only.

// Of the window's present size. Null for a dead window, one without size and another thread's.
std::shared_ptr<Surface> SurfaceForDrawing(HWND window);
// Null while nothing was drawn, and for another thread's window.
std::shared_ptr<Surface> SurfaceOf(HWND window);

// Something was drawn in this part of the window's picture.
void TellDrawn(HWND window, const RECT& area);

// Draws the window and those in it as a person sees them: `target` is the part of the window that begins at
// `corner`.
void ComposeWindow(HWND window, POINT corner, Surface& target);
