#pragma once

// The field-bus protocols as FDT names them. Texts from outside may be in lower case.
namespace ProtocolId {
inline constexpr wchar_t Hart[] = L"036D1498-387B-11D4-86E1-00E0987270B9";
inline constexpr wchar_t ProfibusDPV0[] = L"036D1497-387B-11D4-86E1-00E0987270B9";
inline constexpr wchar_t ProfibusDPV1[] = L"036D1499-387B-11D4-86E1-00E0987270B9";
}  // namespace ProtocolId
