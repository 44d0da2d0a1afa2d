#pragma once

#include <span>
#include <string_view>
#include <vector>

#include "platform/system/Types.h"

// Why a device refuses a record, as its answer tells it.
enum class DeviceError : WORD {
    ReadFailed = 0xA0,
    WriteFailed = 0xA1,
    InvalidIndex = 0xB0,
    InvalidLength = 0xB1,
    InvalidSlot = 0xB2,
    StateConflict = 0xB5,
    AccessDenied = 0xB6,
    InvalidRange = 0xB7,
};

// What makes one actuator different from the next: its type, and what its interface card and options add.
struct ActuatorKind {
    enum Feature : ULONG { Single = 1, Dual = 2, NewerCard = 4, InterrupterTimer = 8, Relays5To8 = 16 };

    ULONG type = 0;
    ULONG features = 0;
};

// A record of slot 0, as the simulated actuator brings it; each can be read.
struct ActuatorRecord {
    enum class Access { ReadOnly, ReadWrite };

    // Of one of these types, bit 8 for type 8, and with all these features.
    struct Owners {
        ULONG types = ~0u;
        ULONG features = 0;

        bool Include(const ActuatorKind& kind) const {
            return (types >> kind.type & 1) && (kind.features & features) == features;
        }
    };

    // A number, a text, or what the actuator does at the moment.
    struct Value {
        constexpr Value(ULONG number) : number(number) {}
        template <std::size_t size>
        constexpr Value(const char (&text)[size]) : text(text, size - 1) {}
        static constexpr Value Live() {
            Value value(0);
            value.isLive = true;
            return value;
        }

        ULONG number = 0;
        std::string_view text = {};
        bool isLive = false;
    };

    BYTE index;
    BYTE length;
    Access access;
    Value value;         // at first
    Owners owners = {};  // all others refuse it
    BYTE last = index;   // of several alike
};

std::span<const ActuatorRecord> GetActuatorRecords();
const ActuatorRecord* FindActuatorRecord(BYTE index);  // null for one that no actuator has

// Numbers go most significant byte first; texts are cut or filled up with blanks.
std::vector<BYTE> ToBytes(ULONG number, std::size_t length);
std::vector<BYTE> ToBytes(std::string_view text, std::size_t length);
ULONG ToNumber(const std::vector<BYTE>& bytes);
// Content without a meaning to a master: each byte tells its place, modulo 251.
std::vector<BYTE> MakePlaceBytes(std::size_t length, std::size_t first = 0);
