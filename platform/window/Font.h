#pragma once

#include <memory>

#include "platform/window/Gdi.h"

// What stands behind the handle of a font. For the files of this folder only.
struct Font {
    LOGFONTW description;
    bool isSystemFont = false;
    std::wstring look;                                          // the same for all fonts that draw alike
    int size = 0;                                               // of the letters, in pixels
    std::shared_ptr<const struct _PangoFontDescription> pango;  // never changed: threads share it
};

Font MakeFont(const LOGFONTW& description);
Font SystemFont();
Font GuiFont();
