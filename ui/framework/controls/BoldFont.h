#pragma once

#include "platform/atl/OwnedHandles.h"

// The font of all controls, in bold.
inline GdiObjectPtr MakeBoldFont() {
    LOGFONTW description;
    GetObjectW(GetStockObject(DEFAULT_GUI_FONT), sizeof description, &description);
    description.lfWeight = FW_BOLD;
    return GdiObjectPtr(CreateFontIndirectW(&description));
}
