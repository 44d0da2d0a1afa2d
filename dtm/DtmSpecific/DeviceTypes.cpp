#include "dtm/DtmSpecific/DeviceTypes.h"

#include <algorithm>

#include "dtm/runtime/BaseException.h"

namespace {

// clang-format off
constexpr DeviceTypeRow types[] = {
    //name                                 value single Lumcor block
    {L"TALVEX DP_V1 Device",               0,    true,  false},
    {L"TALVEX DP_V1 Simple Dual Device",   1,    false, false},
    {L"TALVEX DP_V1 Lumcor Dual Device",   2,    false, true},
};
// clang-format on

}  // namespace

const DeviceTypeRow& GetDeviceTypeRow(const std::wstring& name) {
    const auto row = std::ranges::find(types, name, &DeviceTypeRow::name);
    if (row != std::end(types)) return *row;
    throw CBaseException(FormatSourceLocation(), L"Unexpected device type.",
                         L"Unexpected device type name encountered. This is required input for the DTM. "
                         L"Cannot start.");
}

const DeviceTypeRow* FindDeviceTypeRow(ULONG value) {
    const auto row = std::ranges::find(types, value, &DeviceTypeRow::value);
    return row != std::end(types) ? row : nullptr;
}
