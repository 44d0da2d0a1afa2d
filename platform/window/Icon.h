#pragma once

#include <memory>

#include "platform/window/Image.h"
#include "platform/window/Surface.h"

// What stands behind the handles of icons. Threads share an icon's picture, which nobody changes. For the
// files of this folder only.

std::shared_ptr<const Surface> PictureOf(HICON icon);   // null for a dead handle
HICON AddIcon(std::shared_ptr<const Surface> picture);  // null for null

// Drawn by this layer; null for an unknown one.
std::shared_ptr<const Surface> SystemIcon(std::uintptr_t id);
