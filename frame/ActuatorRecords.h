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

// A record of slot 0, as the simulated actuator brings it; each can be read.
struct ActuatorRecord {
    enum class Access { ReadOnly, ReadWrite };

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
    Value value;        // at first
    BYTE last = index;  // of several alike
};

std::span<const ActuatorRecord> GetActuatorRecords();

// Numbers go most significant byte first; texts are cut or filled up with blanks.
std::vector<BYTE> ToBytes(ULONG number, std::size_t length);
std::vector<BYTE> ToBytes(std::string_view text, std::size_t length);
ULONG ToNumber(const std::vector<BYTE>& bytes);
// Content without a meaning to a master: each byte tells its place, modulo 251.
std::vector<BYTE> MakePlaceBytes(std::size_t length, std::size_t first = 0);
