#include "DeviceModel/ByteGroup.h"

#include <bit>

namespace {

ULONG GetWidth(const CTransactionItem& item) {
    return item.size != 0 ? static_cast<ULONG>(item.size) : GetMaskWidth(item.mask);
}

}  // namespace

ULONG GetMaskShift(ULONG mask) {
    return static_cast<ULONG>(std::countr_zero(mask));
}

ULONG GetMaskWidth(ULONG mask) {
    return (static_cast<ULONG>(std::bit_width(mask)) + 7) / 8;
}

bool ByteGroup::HasRoomFor(const CTransactionItem& item) const {
    return width >= GetWidth(item) && (mask & item.mask) == 0;
}

void ByteGroup::Open(const CTransactionItem& item) {
    *this = {GetWidth(item), 0, 0};
}

void ByteGroup::Insert(const CTransactionItem& item, ULONG value) {
    mask |= item.mask;
    bits |= value << GetMaskShift(item.mask) & item.mask;
}

ULONG ByteGroup::Extract(const CTransactionItem& item) {
    mask |= item.mask;
    return (bits & item.mask) >> GetMaskShift(item.mask);
}
