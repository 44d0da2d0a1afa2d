#pragma once

#include "DeviceModel/Command.h"

// Values with a mask share a group of bytes, which is a number with its highest byte first: the mask is the
// value's place in it. A value joins the open group when its bits are free there and the group is wide
// enough; else it opens a new one.
struct ByteGroup {
    ULONG width = 0;  // 0: no group is open
    ULONG mask = 0;   // the bits that are taken
    ULONG bits = 0;

    bool HasRoomFor(const CTransactionItem& item) const;
    void Open(const CTransactionItem& item);

    // Of a group that has been opened for the item or has room for it.
    void Insert(const CTransactionItem& item, ULONG value);
    ULONG Extract(const CTransactionItem& item);
};

// How many zero bits there are below the mask; 32 for an empty one.
ULONG GetMaskShift(ULONG mask);
// How many bytes reach up to its highest bit.
ULONG GetMaskWidth(ULONG mask);
