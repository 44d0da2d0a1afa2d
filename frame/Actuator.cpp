#include "frame/Actuator.h"

#include <algorithm>
#include <memory>

namespace {

struct RecordRange {
    BYTE first;
    BYTE last;
    std::size_t length;
};

// The records of slot 0; the indexes between them are not used.
constexpr RecordRange parameterRecords[] = {
    {1, 14, 1},    {15, 15, 2},   {16, 16, 1},    {17, 17, 2},    {18, 18, 1},    {20, 22, 12}, {24, 27, 2},
    {29, 36, 2},   {40, 40, 2},   {42, 65, 2},    {66, 67, 4},    {68, 68, 8},    {70, 102, 2}, {103, 103, 4},
    {104, 104, 1}, {105, 109, 2}, {111, 118, 16}, {119, 119, 48}, {120, 120, 67},
};

// The image in parts of 128 bytes with 2 more behind each, and two blocks that not every actuator has.
constexpr RecordRange eepromRecords[] = {{0, 3, 130}, {4, 4, 11}, {5, 5, 105}};

}  // namespace

Actuator::Actuator() {
    for (const RecordRange& range : parameterRecords) {
        for (int index = range.first; index <= range.last; ++index) {
            SetRecord(0, static_cast<BYTE>(index), Bytes(range.length));
        }
    }
}

void Actuator::SetRecord(BYTE slot, BYTE index, Record record) {
    records_[{slot, index}] = std::move(record);
}

void Actuator::SetRecord(BYTE slot, BYTE index, Bytes bytes) {
    const auto kept = std::make_shared<Bytes>(std::move(bytes));
    SetRecord(slot, index,
              {.read = [kept] { return *kept; },
               .write =
                   [kept](const Bytes& written) {
                       if (written.size() != kept->size()) throw DeviceError::InvalidLength;
                       *kept = written;
                   }});
}

void Actuator::ClearSlot(BYTE slot) {
    std::erase_if(records_, [slot](const auto& record) { return record.first.first == slot; });
}

void Actuator::InstallEeprom() {
    ClearSlot(1);
    for (const RecordRange& range : eepromRecords) {
        for (int index = range.first; index <= range.last; ++index) {
            SetRecord(1, static_cast<BYTE>(index), Bytes(range.length));
        }
    }
}

void Actuator::InstallPADirectory() {
    ClearSlot(1);
    // One directory object of 8 entries, whose first 3 are the composite list.
    SetRecord(1, 0, Bytes{0, 0, 0, 1, 0, 1, 0, 8, 0, 1, 0, 3});
    // First entry and number of the physical, transducer and function blocks, then slot and index of each.
    SetRecord(1, 1, Bytes{1, 4,    0, 1,  1, 5,    0, 1, 1, 6,    0, 3, 1, 0x10, 0, 21,
                          1, 0x28, 0, 18, 1, 0x40, 0, 8, 1, 0x50, 0, 8, 1, 0x60, 0, 8});
}

const Actuator::Record& Actuator::Find(BYTE slot, BYTE index) const {
    const auto found = records_.find({slot, index});
    if (found != records_.end()) return found->second;
    const bool hasSlot =
        std::ranges::any_of(records_, [slot](const auto& record) { return record.first.first == slot; });
    throw hasSlot ? DeviceError::InvalidIndex : DeviceError::InvalidSlot;
}

Actuator::Bytes Actuator::Read(BYTE slot, BYTE index) const {
    const Record& record = Find(slot, index);
    if (!record.read) throw DeviceError::AccessDenied;
    return record.read();
}

void Actuator::Write(BYTE slot, BYTE index, const Bytes& bytes) const {
    const Record& record = Find(slot, index);
    if (!record.write) throw DeviceError::AccessDenied;
    record.write(bytes);
}
