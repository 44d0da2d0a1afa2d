#pragma once

#include "platform/system/Types.h"

// The ids of the actuator's parameters that the code names. dtm/DtmSpecific/ParameterTable.cpp tells what
// each one is.
namespace ActuatorParameter {
inline constexpr LONG deviceType = 4;
inline constexpr LONG deadband = 7;
inline constexpr LONG redundancy = 20;
inline constexpr LONG actuatorType = 24;
inline constexpr LONG tag = 25;
inline constexpr LONG optionSoftware = 26;
inline constexpr LONG cardVersion = 27;
inline constexpr LONG command = 30;
inline constexpr LONG demandedPosition = 31;
inline constexpr LONG clearLog = 32;
inline constexpr LONG relayOutput4 = 35;
inline constexpr LONG relayOutput3 = 36;
inline constexpr LONG relayOutput2 = 37;
inline constexpr LONG relayOutput1 = 38;
inline constexpr LONG remoteSelected = 41;
inline constexpr LONG locked = 70;
inline constexpr LONG torque = 71;
inline constexpr LONG position = 72;
inline constexpr LONG temperature = 73;
inline constexpr LONG analogueInput = 75;
inline constexpr LONG closeTorqueSet = 78;
inline constexpr LONG openTorqueSet = 80;
inline constexpr LONG openTorqueBoostLocal = 81;
inline constexpr LONG closeTorqueBoostLocal = 82;
inline constexpr LONG closeTorqueSetLocal = 83;
inline constexpr LONG openTorqueSetLocal = 84;
inline constexpr LONG interruptOption = 144;  // whether there is an interrupter timer
inline constexpr LONG relayOption = 146;      // whether there are relays 5 to 8
inline constexpr LONG openLimitPosition = 158;
inline constexpr LONG turns = 159;
inline constexpr LONG manufacturerNotes = 174;
inline constexpr LONG generalNotes = 175;

// Among the user parameters. They tell which others a device type has, and are not sent.
inline constexpr LONG lumcorFlag = 1032;
inline constexpr LONG prmcmdFlag = 1040;
}  // namespace ActuatorParameter

// The values of the parameter `command`.
namespace ActuatorCommand {
inline constexpr ULONG stop = 1;  // 0 stops, too
inline constexpr ULONG close = 2;
inline constexpr ULONG open = 4;
inline constexpr ULONG emergencyShutDown = 8;
inline constexpr ULONG goToPosition = 16;
inline constexpr ULONG partialStroke = 32;

// One that moves the valve for the plant's work. When it is late, somebody may have stopped the valve since:
// the DTM does not carry it out any more after so many milliseconds. The others wait as long as it takes.
constexpr bool IsMovement(ULONG command) {
    return command > stop && command != emergencyShutDown;
}
inline constexpr DWORD movementPatience = 6000;
}  // namespace ActuatorCommand
