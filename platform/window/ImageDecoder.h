#pragma once

#include <memory>
#include <string_view>

#include "platform/window/Surface.h"

// Reads picture files that come from outside. A damaged or unreasonable file gives null. For the files of
// this folder only.

// BMP: 1, 4, 8, 16, 24 or 32 bits for a pixel, uncompressed, from the top or from the bottom.
std::shared_ptr<Surface> DecodeBmp(std::string_view file);

// ICO: the image that fits the width best, among equals the one with the most colours; width 0 takes the
// first. Images inside that are PNG files are passed over.
std::shared_ptr<Surface> DecodeIco(std::string_view file, int width);
