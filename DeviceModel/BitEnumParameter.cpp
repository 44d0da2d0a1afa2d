/*
 * Looks up a flag's mask by position and a mask's status, where a miss throws for the first and
 * gives 2 for the second.
 */
#include "DeviceModel/BitEnumParameter.h"

#include <stdexcept>

ULONG CBitEnumParameter::GetPossibleValueAt(ULONG position) {
    ULONG mask = 0;
    if (!TryGetPossibleValueAt(position, mask)) throw std::runtime_error("Invalid index");
    return mask;
}

LONG CBitEnumParameter::GetStatusOfValue(ULONG mask) {
    const auto entry = possibleValues_.Find(mask);
    return entry ? entry->status : 2;
}
