#pragma once

#include <functional>
#include <map>
#include <utility>
#include <vector>

#include "platform/system/Types.h"

// Why a device refuses a record, as its answer tells it.
enum class DeviceError : WORD {
    ReadFailed = 0xA0,
    WriteFailed = 0xA1,
    InvalidIndex = 0xB0,
    InvalidLength = 0xB1,
    InvalidSlot = 0xB2,
    AccessDenied = 0xB6,
};

// A simulated electric valve actuator: its DP-V1 records, by slot and index. It has the records of slot 0,
// all zero; slot 1 is filled by choice.
class Actuator {
public:
    using Bytes = std::vector<BYTE>;

    // A record with a behaviour of its own. Without one of the functions that access is denied; both may
    // throw a DeviceError.
    struct Record {
        std::function<Bytes()> read = {};
        std::function<void(const Bytes&)> write = {};
    };

    Actuator();

    void SetRecord(BYTE slot, BYTE index, Record record);
    // A record that keeps what is written to it, as long as the length stays.
    void SetRecord(BYTE slot, BYTE index, Bytes bytes);

    // Each replaces what slot 1 had.
    void InstallEeprom();
    void InstallPADirectory();  // one physical, one transducer and three function blocks

    // Throw a DeviceError.
    Bytes Read(BYTE slot, BYTE index) const;
    void Write(BYTE slot, BYTE index, const Bytes& bytes) const;

    BYTE busAddress = 126;

private:
    void ClearSlot(BYTE slot);
    const Record& Find(BYTE slot, BYTE index) const;

    std::map<std::pair<BYTE, BYTE>, Record> records_;
};
