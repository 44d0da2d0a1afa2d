#pragma once

#include <optional>

#include "platform/window/Gdi.h"
#include "platform/window/ScrollBar.h"

// How a window's scroll bars look, and what is where in them. For the files of this folder only.

enum class ScrollBarPart { None, LineBack, PageBack, Thumb, PageOn, LineOn };

// Along the bar everything is counted in pixels from its start.
struct ScrollBarView {
    RECT place;  // of the whole bar, from the corner of the window's frame
    bool vertical = false;
    bool enabled = false;  // there is something to scroll
    int length = 0;
    int arrow = 0;  // how long each arrow at the ends is
    int thumbStart = 0;
    int thumbLength = 0;

    ScrollBarPart PartAt(int distance) const;
    // The position that a thumb stands for.
    int PositionAt(int thumbStart, const SCROLLINFO& info) const;
};

// How many positions there are besides the first.
int ScrollWay(const SCROLLINFO& info);

// Nothing when the window does not have this bar.
std::optional<ScrollBarView> ViewOfScrollBar(HWND window, int bar);

// `pressed`: the part of `bar` that the mouse holds.
void PaintScrollBar(HWND window, int bar, ScrollBarPart pressed = ScrollBarPart::None);
void PaintScrollBars(HWND window);
