#pragma once

#include <span>
#include <string_view>
#include <variant>

#include "platform/com/Embedding.h"

// The settings that a page's template has stored for an instrument, one on each line:
//
//     BarCount=11
//     BarColor=0x2222AC
//
// Flags are 0 or 1.

struct StoredSetting {
    std::wstring_view name;
    std::variant<double*, LONG*, OLE_COLOR*, VARIANT_BOOL*> value;  // where the instrument keeps it
};

// E_INVALIDARG when a line names no setting or its value is no number; the lines before it count.
HRESULT ReadStoredSettings(IStream* stream, std::span<const StoredSetting> settings);
