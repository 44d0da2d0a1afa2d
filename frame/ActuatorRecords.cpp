#include "frame/ActuatorRecords.h"

#include <algorithm>
#include <iterator>

namespace {

constexpr auto readOnly = ActuatorRecord::Access::ReadOnly;
constexpr auto readWrite = ActuatorRecord::Access::ReadWrite;
constexpr auto live = ActuatorRecord::Value::Live();

using Owners = ActuatorRecord::Owners;

constexpr ULONG Types(std::initializer_list<int> types) {
    ULONG mask = 0;
    for (const int type : types) mask |= 1u << type;
    return mask;
}

// Who has the records that not all have.
constexpr ULONG newer = ActuatorKind::NewerCard;
constexpr Owners all;
constexpr Owners single{~0u, ActuatorKind::Single};
constexpr Owners dual{~0u, ActuatorKind::Dual};
constexpr Owners slow{Types({8, 18})};
constexpr Owners strokes{~Types({20})};
constexpr Owners torque{~Types({2, 5, 9, 10})};
constexpr Owners counts{~Types({20, 23})};
constexpr Owners setting{Types({6, 8, 17, 18})};
constexpr Owners profile{Types({8, 18}), newer};
constexpr Owners protects{Types({6, 8, 17, 18, 21, 23}), newer};
constexpr Owners shutsDown{Types({6, 8, 17, 18, 20, 21, 23}), newer};
constexpr Owners relays5To8{protects.types, newer | ActuatorKind::Relays5To8};
constexpr Owners timer{protects.types, newer | ActuatorKind::InterrupterTimer};
constexpr Owners options{Types({6, 8}), newer};
constexpr Owners turns{Types({6}), newer};

// The first values lie within the ranges. Where they can, they differ from each other and from what a new
// data set holds: so a transfer that did not happen, or went to the wrong record, is seen.
// clang-format off
constexpr ActuatorRecord records[] = {
// index bytes access  first      who has it
    {  1,  1, readWrite, 0},                        // lowest position, %
    {  2,  1, readWrite, 95},                       // highest position, %
    {  3,  1, readWrite, 25},                       // deadband, 0.1 %
    {  4,  1, readWrite, 12,          strokes},     // hysteresis, 0.1 %
    {  5,  1, readWrite, 8,           slow},        // slow mode range, %
    {  6,  1, readWrite, 3,           strokes},     // motion inhibit time, s
    {  7,  1, readWrite, 14,          strokes},     // travel that counts as moved by hand, %
    {  8,  1, readWrite, 6,           strokes},     // time until the valve counts as jammed, s
    {  9,  1, readWrite, 15},                       // watchdog, s
    { 10,  1, readWrite, 1},                        // what to do when the bus is lost
    { 11,  1, readWrite, 20},                       // position for it, %
    { 12,  1, readWrite, 60},                       // and after which time, s
    { 13,  1, readWrite, 0x0D,        strokes},     // mask of the auxiliary inputs
    { 14,  1, readWrite, 0x00},                     // bit 1 no datalogger, bit 0 emergency shut-down
    { 15,  2, readWrite, 1,           dual},        // redundancy
    { 16,  1, readWrite, 10,          strokes},     // partial stroke: to this position, %
    { 17,  2, readWrite, 90,          strokes},     //   bit 15 from the open end; the rest is its time, s
    { 18,  1, readWrite, 8},                        // type
    { 20, 12, readWrite, "FV-1017"},                // tag
    { 21, 12, readOnly,  "ZEB 2.07"},               // software of the option card
    { 22, 12, readOnly,  "VORT 1.23"},              // software of the interface card
    { 24,  2, readOnly,  2},                        // kind of the field interface
    { 25,  2, readWrite, 1},                        // unlocked for changes
    { 26,  2, readWrite, live},                     // command
    { 27,  2, readWrite, live},                     // demanded position, 0.1 %
    { 29,  2, readWrite, live},                     // relay outputs; clears the log and the counts
    { 30,  2, readOnly,  live},                     // status
    { 31,  2, readOnly,  live},                     // status
    { 32,  2, readOnly,  live,        torque},      // torque, %
    { 33,  2, readOnly,  live},                     // position, 0.1 %
    { 34,  2, readOnly,  24,          torque},      // temperature, degrees Celsius
    { 35,  2, readWrite, 800,         single},      // analogue input: maximum
    { 36,  2, readOnly,  425,         single},      // analogue input, 0.1 %
    { 40,  2, readWrite, 4,           dual},        // layout of the cyclic data
    { 42,  2, readOnly,  live,        setting},     // torque setting for closing, with profiling above it
    { 43,  2, readOnly,  live,        setting},     // the same for opening
    { 44,  2, readOnly,  live,        all, 54},     // torque measured while opening, at 0 %, 10 % ... 100 %
    { 55,  2, readOnly,  live,        all, 65},     // the same for closing
    { 66,  4, readOnly,  live,        counts},      // starts of the closing contactor
    { 67,  4, readOnly,  live,        counts},      // starts of the opening contactor
    { 68,  8, readWrite, "17.03.26"},               // date of the settings
    { 70,  2, readOnly,  2,           profile},     // torque profile for opening: quadratic,
    { 71,  2, readOnly,  0xFFFD,      profile},     //   linear,
    { 72,  2, readOnly,  41,          profile},     //   constant,
    { 73,  2, readOnly,  97,          profile},     //   stall position, %
    { 74,  2, readOnly,  3,           profile},     // the same for closing
    { 75,  2, readOnly,  0xFFFE,      profile},
    { 76,  2, readOnly,  44,          profile},
    { 77,  2, readOnly,  4,           profile},
    { 78,  2, readWrite, 1 << 1 | 1,  protects},    // relays 1 to 4: function, bit 0 opens
    { 79,  2, readWrite, 2 << 1,      protects},
    { 80,  2, readWrite, 7 << 1 | 1,  protects},
    { 81,  2, readWrite, 12 << 1,     protects},
    { 82,  2, readWrite, 10,          protects},    // relays 1 to 4: position, %
    { 83,  2, readWrite, 25,          protects},
    { 84,  2, readWrite, 75,          protects},
    { 85,  2, readWrite, 90,          protects},
    { 86,  2, readWrite, 3 << 1,      relays5To8},  // relays 5 to 8: function, bit 0 opens
    { 87,  2, readWrite, 4 << 1 | 1,  relays5To8},
    { 88,  2, readWrite, 9 << 1,      relays5To8},
    { 89,  2, readWrite, 15 << 1 | 1, relays5To8},
    { 90,  2, readWrite, 5,           relays5To8},  // relays 5 to 8: position, %
    { 91,  2, readWrite, 30,          relays5To8},
    { 92,  2, readWrite, 60,          relays5To8},
    { 93,  2, readWrite, 85,          relays5To8},
    { 94,  2, readOnly,  0x0011,      protects},    // options: bit 4 interrupter timer
    { 95,  2, readOnly,  0x0001,      options},     // options: bit 0 relays 5 to 8
    { 96,  2, readOnly,  0x8C01,      protects},    // control options
    { 97,  2, readWrite, 1,           shutsDown},   // emergency shut-down; here 0 stops, 1 closes, 2 opens, 3 goes to record 11
    { 98,  2, readWrite, 1,           protects},    //   polarity of its input
    { 99,  2, readWrite, 1,           protects},    //   bypasses the interlocks
    {100,  2, readWrite, 1,           protects},    //   bypasses the thermostat
    {101,  2, readWrite, 3,           protects},    // priority of two wires
    {102,  2, readOnly,  0x0020,      protects},    // interlocks enabled
    {103,  4, readOnly,  0x1A0000 + 48 * 36, turns}, // open limit: 36 turns
    {104,  1, readWrite, 1,           timer},       // interrupter timer: where it starts,
    {105,  2, readWrite, 12,          timer},       //   pause and
    {106,  2, readWrite, 7,           timer},       //   run, s,
    {107,  2, readWrite, 35,          timer},       //   opening below and
    {108,  2, readWrite, 22,          timer},       //   closing below, %
    {109,  2, readOnly,  16,          protects},
    {111, 16, readOnly,  "MAIN 4711-08", protects},
    {112, 16, readOnly,  "LOCAL 4712-03", protects},
    {113, 16, readOnly,  "RESOLVER 4713-1", protects},
    {114, 16, readOnly,  "POWER 4714-22", protects},
    {115, 16, readOnly,  "OPTION1 4715-05", protects},
    {116, 16, readOnly,  "OPTION2 4716-06", protects},
    {117, 16, readOnly,  "OPTION3 4717-07", protects},
    {118, 16, readOnly,  "OPTION4 4718-08", protects},
    {119, 48, readOnly,  "Assembled and tested, line 3", options},
    {120, 67, readWrite, "Cooling water supply, north side", options},
};
// clang-format on

}  // namespace

std::span<const ActuatorRecord> GetActuatorRecords() {
    return records;
}

const ActuatorRecord* FindActuatorRecord(BYTE index) {
    const auto found = std::ranges::find_if(
        records, [index](const ActuatorRecord& row) { return row.index <= index && index <= row.last; });
    return found == std::end(records) ? nullptr : found;
}

std::vector<BYTE> ToBytes(ULONG number, std::size_t length) {
    std::vector<BYTE> bytes(length);
    for (std::size_t i = length; i-- > 0; number >>= 8) bytes[i] = static_cast<BYTE>(number);
    return bytes;
}

std::vector<BYTE> ToBytes(std::string_view text, std::size_t length) {
    text = text.substr(0, length);
    std::vector<BYTE> bytes(text.begin(), text.end());
    bytes.resize(length, ' ');
    return bytes;
}

ULONG ToNumber(const std::vector<BYTE>& bytes) {
    ULONG number = 0;
    for (const BYTE byte : bytes) number = number << 8 | byte;
    return number;
}

std::vector<BYTE> MakePlaceBytes(std::size_t length, std::size_t first) {
    std::vector<BYTE> bytes(length);
    for (std::size_t i = 0; i < length; ++i) bytes[i] = static_cast<BYTE>((first + i) % 251);
    return bytes;
}
