#pragma once

#include <string_view>
#include <vector>

#include "platform/window/Font.h"

// How a text is broken into lines: at each line end, and between words where a line would get wider than
// `width` pixels (0: it may). A word that is too wide alone is broken only when `breaksWords` is set. The
// blanks and the line end after a line belong to no line. For the files of this folder only.
std::vector<std::wstring_view> BreakIntoLines(const Font& font, std::wstring_view text, int width,
                                              bool breaksWords);
