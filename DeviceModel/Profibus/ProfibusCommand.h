#pragma once

#include "DeviceModel/Command.h"

// A command that reads or writes one record of the device; it has the one transaction 0.
class CProfibusCommand : public CCommand {
public:
    enum Direction : LONG { Read = 0, Write = 1 };

    CProfibusCommand(LONG id, const std::wstring& name, Direction direction)
        : CCommand(name), id_(id), direction_(direction) {
        AddTransaction(0);
    }

    LONG GetId() const { return id_; }
    Direction GetDirection() const { return direction_; }

private:
    LONG id_;
    Direction direction_;
};

// The record's place is known.
class CProfibusCommandSlot : public CProfibusCommand {
public:
    CProfibusCommandSlot(LONG id, const std::wstring& name, BYTE slot, BYTE index, Direction direction)
        : CProfibusCommand(id, name, direction), slot_(slot), index_(index) {}
    // The id is the name, too.
    CProfibusCommandSlot(LONG id, BYTE slot, BYTE index, Direction direction)
        : CProfibusCommandSlot(id, std::to_wstring(id), slot, index, direction) {}

    BYTE GetSlot() const { return slot_; }
    BYTE GetIndex() const { return index_; }

private:
    BYTE slot_;
    BYTE index_;
};

// The record's place follows from a block, whose start the device's directory tells.
class CProfibusCommandBlock : public CProfibusCommand {
public:
    CProfibusCommandBlock(LONG id, const std::wstring& name, LONG blockId, ULONG relativeIndex,
                          Direction direction)
        : CProfibusCommand(id, name, direction), blockId_(blockId), relativeIndex_(relativeIndex) {}

    LONG GetBlockId() const { return blockId_; }
    ULONG GetRelativeIndex() const { return relativeIndex_; }

private:
    LONG blockId_;
    ULONG relativeIndex_;
};
