#pragma once

#include <functional>
#include <map>
#include <mutex>
#include <string_view>
#include <utility>
#include <vector>

#include "frame/ActuatorDatalogger.h"
#include "frame/ActuatorDrive.h"
#include "frame/ActuatorRecords.h"

// A simulated electric valve actuator: its DP-V1 records, by slot and index, and the valve that moves behind
// them in the time of WindowTime(). Slot 0 has settings, commands and the present state, slot 1 the EEPROM,
// slot 2 the datalogger. It refuses the records that its kind lacks. At first the valve is closed, and the
// selector stands on remote. From any thread.
class Actuator {
public:
    using Bytes = std::vector<BYTE>;

    // A record with a behaviour of its own. Without one of the functions that access is denied; both may
    // throw a DeviceError. They run with no lock held.
    struct Record {
        std::function<Bytes()> read = {};
        std::function<void(const Bytes&)> write = {};
    };

    Actuator();
    Actuator(const Actuator&) = delete;
    Actuator& operator=(const Actuator&) = delete;

    void SetRecord(BYTE slot, BYTE index, Record record);
    // A record that keeps its bytes, and takes others as long as the length stays. One that cannot be written
    // stays so.
    void SetRecord(BYTE slot, BYTE index, Bytes bytes);

    // Each replaces what slot 1 had.
    void InstallEeprom();
    void InstallPADirectory();  // one physical, one transducer and three function blocks

    // Throw a DeviceError.
    Bytes Read(BYTE slot, BYTE index) const;
    void Write(BYTE slot, BYTE index, const Bytes& bytes) const;
    // The records of slot 0 that it has and that can be written, but those of its present work.
    std::map<BYTE, Bytes> GetSettings() const;

    BYTE busAddress = 126;

    // --- which actuator it is; type, card and options decide which records it has ---

    // 17 and 18 build their datalog on request, the others keep it in blocks.
    void SetType(BYTE type);
    void SetTag(std::string_view tag);    // up to 12 characters
    void SetCard(std::string_view card);  // the interface card's software: "VORT 1.23"
    void SetOptions(bool interrupterTimer, bool relays5To8);

    // --- what people and the plant do to it ---

    // It obeys the bus on remote only. Leaving remote stops the valve.
    enum class Selector { Local, Stop, Remote };
    void SetSelector(Selector selector);
    void SetRelay(int number, bool on);  // 1 to 4
    void SetJammed(bool jammed);

private:
    enum Command : ULONG {
        Stop = 1,
        Close = 2,
        Open = 4,
        EmergencyShutDown = 8,
        GoToPosition = 16,
        PartialStroke = 32,
    };

    // A record that keeps its bytes, and one of those that tell and change what the actuator does.
    Record Keep(Bytes bytes, bool isWritable);
    Record Follow(BYTE index, std::size_t length, bool isWritable);
    void InstallDatalogger();
    ActuatorDatalogger::Generation GetDataloggerGeneration() const;
    void ClearSlot(BYTE slot);
    ActuatorKind GetKind() const;
    Record Find(BYTE slot, BYTE index) const;       // for a master
    Record FindPlace(BYTE slot, BYTE index) const;  // for itself: also one that its kind lacks
    Bytes ReadPlace(BYTE index) const { return FindPlace(0, index).read(); }
    ULONG ReadNumber(BYTE index) const { return ToNumber(ReadPlace(index)); }

    ULONG ReadLive(BYTE index);
    void WriteLive(BYTE index, ULONG value);
    void Obey(ULONG command);
    std::vector<LONG> GetWay(ULONG command) const;
    Bytes MakeEepromImage() const;

    // Both with the lock held.
    ULONG GetMovementStatus() const;
    ULONG GetModuleStatus() const;

    mutable std::mutex lock_;  // guards all below; no record's function is called inside it
    std::map<std::pair<BYTE, BYTE>, Record> records_;
    ActuatorDrive drive_;
    ActuatorDatalogger datalogger_;
    Selector selector_ = Selector::Remote;
    ULONG command_ = Stop;       // the last one
    ULONG demand_ = 0;           // 0.1 %
    ULONG relays_ = 0;           // bit 0 is relay 1
    bool strokeFailed_ = false;  // the last partial one
};
