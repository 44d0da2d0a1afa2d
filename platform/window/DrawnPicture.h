#pragma once

#include <memory>
#include <string_view>

#include "platform/window/Surface.h"

// Small pictures that are kept as text and drawn at whatever size is asked for. Each line is a shape, over
// those before it: its kind, its colour and its numbers on the picture's grid, which is 16 x 16 unless the
// first line says something else. Empty lines and those that begin with "//" say nothing.
//
//     grid 16 15
//     box #RRGGBB left top right bottom
//     disc #RRGGBB x y radius
//     ring #RRGGBB x y radius width
//     area #RRGGBB x y x y x y ...
//     line #RRGGBB width x y x y ...
//
// Null when a line is none of these or the size is not sensible; a size of 0 is the grid's own.
std::shared_ptr<Surface> DrawPicture(std::string_view lines, int width, int height);

// An icon library is a file of such pictures: a line "icon NUMBER NAME" begins each one.
std::string_view FindIcon(std::string_view library, int number);  // its lines; empty when there is none
