#pragma once

#include "platform/window/Gdi.h"

// While it lives, all text is measured by this table instead of the machine's fonts: every character of a
// font is equally wide. Text is still drawn with the real fonts. For tests of layouts.
class FixedTextMeasures {
public:
    // For letters of 11 pixels, and in proportion for other sizes.
    explicit FixedTextMeasures(SIZE character = {6, 13}, SIZE ofSystemFont = {7, 16});
    ~FixedTextMeasures();
    FixedTextMeasures(const FixedTextMeasures&) = delete;
    FixedTextMeasures& operator=(const FixedTextMeasures&) = delete;
};
