/*
 * Answers reads and writes of records by slot and index, and turns commands that arrive as records
 * into movements of a simulated valve. Each record is a pair of functions in one map: some keep
 * their own bytes, others work on the drive, the datalogger or further records. Read and Write
 * copy the record out of the map and run it once the lock is free, because the functions take the
 * same mutex, which one thread cannot lock twice. Reading a live record, obeying a command,
 * turning the selector and jamming the valve first advance the drive to the present time.
 */
#include "frame/Actuator.h"

#include <algorithm>
#include <memory>

#include "platform/window/Timer.h"

namespace {

using Bytes = Actuator::Bytes;

// Records that mean something to the actuator itself.
enum Index : BYTE {
    JammedTime = 8,
    LostBusPosition = 11,
    StrokePosition = 16,
    StrokeStart = 17,
    Type = 18,
    Tag = 20,
    Card = 22,
    CommandWord = 26,
    Demand = 27,
    Outputs = 29,
    Options = 94,
    MoreOptions = 95,
    ShutDownDirection = 97,
    FirstIdentification = 111,
    LastIdentification = 120,
};

// Above 100 counts as 100. The division comes first, so 100 gives exactly open only as long as
// open is a multiple of 100.
LONG FromPercent(ULONG percent) {
    return static_cast<LONG>(std::min<ULONG>(percent, 100)) * (ActuatorDrive::open / 100);
}

struct StatusBit {
    ULONG mask;
    bool isSet;
};

ULONG Join(std::initializer_list<StatusBit> bits) {
    ULONG word = 0;
    for (const StatusBit& bit : bits) word |= bit.isSet ? bit.mask : 0;
    return word;
}

}  // namespace

// Fills slot 0 from the table, one record for each index from a row's first to its last. The
// functions made here capture this, so the object must stay at its address.
Actuator::Actuator() {
    for (const ActuatorRecord& row : GetActuatorRecords()) {
        const bool isWritable = row.access == ActuatorRecord::Access::ReadWrite;
        // An int can pass 255 and end the loop, where a BYTE would wrap to 0 after a last index of
        // 255.
        for (int i = row.index; i <= row.last; ++i) {
            const BYTE index = static_cast<BYTE>(i);
            // A live row has no bytes to start with. In the others an empty text means that the
            // number holds the first value.
            if (row.value.isLive) {
                SetRecord(0, index, Follow(index, row.length, isWritable));
            } else if (row.value.text.empty()) {
                SetRecord(0, index, Keep(ToBytes(row.value.number, row.length), isWritable));
            } else {
                SetRecord(0, index, Keep(ToBytes(row.value.text, row.length), isWritable));
            }
        }
    }
    InstallEeprom();
    InstallDatalogger();
}

// --- Records ---

void Actuator::SetRecord(BYTE slot, BYTE index, Record record) {
    // Replaces both functions at once. A copy that another thread has already looked up still runs
    // the old ones.
    const std::lock_guard guard(lock_);
    records_[{slot, index}] = std::move(record);
}

void Actuator::SetRecord(BYTE slot, BYTE index, Bytes bytes) {
    const std::lock_guard guard(lock_);
    const auto found = records_.find({slot, index});
    // A new record can be written; an old one keeps its access but takes on the new length. Keep
    // takes no lock itself, only the functions it makes do, so it may be called here.
    const bool isWritable = found == records_.end() || found->second.write;
    records_[{slot, index}] = Keep(std::move(bytes), isWritable);
}

Actuator::Record Actuator::Keep(Bytes bytes, bool isWritable) {
    // Shared by both functions and by every copy of the record, so what is written through a copy
    // from Find is seen by the next read.
    const auto kept = std::make_shared<Bytes>(std::move(bytes));
    Record record{.read = [this, kept] {
        const std::lock_guard guard(lock_);
        return *kept;
    }};
    if (isWritable) {
        record.write = [this, kept](const Bytes& written) {
            const std::lock_guard guard(lock_);
            // Checked before the assignment, so a refused write leaves the old bytes.
            if (written.size() != kept->size()) throw DeviceError::InvalidLength;
            *kept = written;
        };
    }
    return record;
}

// Keeps no bytes: each read asks ReadLive for the present value and each write goes to WriteLive.
// The length is fixed here, since the value travels as a plain number.
Actuator::Record Actuator::Follow(BYTE index, std::size_t length, bool isWritable) {
    Record record{.read = [this, index, length] { return ToBytes(ReadLive(index), length); }};
    if (isWritable) {
        record.write = [this, index, length](const Bytes& bytes) {
            if (bytes.size() != length) throw DeviceError::InvalidLength;
            WriteLive(index, ToNumber(bytes));
        };
    }
    return record;
}

void Actuator::ClearSlot(BYTE slot) {
    const std::lock_guard guard(lock_);
    std::erase_if(records_, [slot](const auto& record) { return record.first.first == slot; });
}

// Works out the kind anew at each call, so a changed type, card or option counts at once. It must
// read through ReadPlace: Find asks for the kind itself and would call back here without end.
ActuatorKind Actuator::GetKind() const {
    const Bytes version = ReadPlace(Card);
    const std::string_view card(reinterpret_cast<const char*>(version.data()), version.size());
    ActuatorKind kind{.type = ReadNumber(Type)};
    const auto add = [&](ActuatorKind::Feature feature, bool isThere) {
        if (isThere) kind.features |= feature;
    };
    const bool isNewest = card.starts_with('v');  // which does not tell how many channels it has
    const bool isDual = card.starts_with("VORT 1.4");
    add(ActuatorKind::Single, isNewest || !isDual);
    add(ActuatorKind::Dual, isNewest || isDual);
    // Compares as text, character by character. "VORT 1.41" is dual but not newer, "VORT 1.42" is
    // both, and "VORT 1.30" is single and newer.
    add(ActuatorKind::NewerCard, isNewest || card >= (isDual ? "VORT 1.42" : "VORT 1.23"));
    add(ActuatorKind::InterrupterTimer, ReadNumber(Options) & 0x10);
    add(ActuatorKind::Relays5To8, ReadNumber(MoreOptions) & 0x01);
    return kind;
}

// A record that exists in the map but not for this kind gives the same error as an index that does
// not exist. The table describes slot 0 only, so other slots are not checked against the kind.
Actuator::Record Actuator::Find(BYTE slot, BYTE index) const {
    const ActuatorRecord* row = slot == 0 ? FindActuatorRecord(index) : nullptr;
    if (row && !row->owners.Include(GetKind())) throw DeviceError::InvalidIndex;
    return FindPlace(slot, index);
}

// Returns a copy, so that the caller can run the functions after the guard is gone. A slot without
// a single record gives InvalidSlot, one that has others gives InvalidIndex.
Actuator::Record Actuator::FindPlace(BYTE slot, BYTE index) const {
    const std::lock_guard guard(lock_);
    const auto found = records_.find({slot, index});
    if (found != records_.end()) return found->second;
    const bool hasSlot =
        std::ranges::any_of(records_, [slot](const auto& record) { return record.first.first == slot; });
    throw hasSlot ? DeviceError::InvalidIndex : DeviceError::InvalidSlot;
}

Bytes Actuator::Read(BYTE slot, BYTE index) const {
    const Record record = Find(slot, index);
    if (!record.read) throw DeviceError::AccessDenied;
    return record.read();
}

void Actuator::Write(BYTE slot, BYTE index, const Bytes& bytes) const {
    const Record record = Find(slot, index);
    if (!record.write) throw DeviceError::AccessDenied;
    // Nobody makes another one of it over the bus.
    if (slot == 0 && index == Type && bytes.size() == 1 && ToNumber(bytes) != ReadNumber(Type)) {
        // Only a different type of the right length ends here. The same value passes, and a wrong
        // length is left to the record's own check. SetType replaces the record and so does not
        // come this way.
        throw DeviceError::InvalidRange;
    }
    record.write(bytes);
}

std::map<BYTE, Bytes> Actuator::GetSettings() const {
    std::map<BYTE, Bytes> settings;
    const ActuatorKind kind = GetKind();
    for (const ActuatorRecord& row : GetActuatorRecords()) {
        // Live rows are left out: they hold commands and present state, and writing them back
        // would act on the valve, the relays or the counters.
        const bool isSetting = row.access == ActuatorRecord::Access::ReadWrite && !row.value.isLive;
        if (isSetting && row.owners.Include(kind)) settings[row.index] = ReadPlace(row.index);
    }
    return settings;
}

void Actuator::SetType(BYTE type) {
    SetRecord(0, Type, {type});
}

void Actuator::SetTag(std::string_view tag) {
    SetRecord(0, Tag, ToBytes(tag, 12));
}

void Actuator::SetCard(std::string_view card) {
    SetRecord(0, Card, ToBytes(card, 12));
}

void Actuator::SetOptions(bool interrupterTimer, bool relays5To8) {
    // 0x10 is the bit that GetKind tests for the timer. The whole record is replaced, so bits that
    // a master wrote before are lost.
    SetRecord(0, Options, ToBytes(interrupterTimer ? 0x0011 : 0x0001, 2));
    SetRecord(0, MoreOptions, ToBytes(relays5To8, 2));
}

// --- Slot 1 and 2 ---

void Actuator::InstallEeprom() {
    ClearSlot(1);
    // The image in parts of 128 bytes with 2 more behind each, and two blocks that not every actuator has.
    constexpr std::size_t partLength = 128;
    // Four parts of 128 bytes make up the 512 of the image; part 1 holds bytes 128 to 255 and is
    // read as 130 bytes. The image is built at each read, so it shows the identification records
    // as they are then. Without a write function the parts are read only.
    for (BYTE part = 0; part < 4; ++part) {
        SetRecord(1, part, Record{.read = [this, part] {
                      const Bytes image = MakeEepromImage();
                      const auto begin = image.begin() + static_cast<std::ptrdiff_t>(part * partLength);
                      Bytes bytes(begin, begin + partLength);
                      bytes.resize(partLength + 2, 0xFF);
                      return bytes;
                  }});
    }
    SetRecord(1, 4, Keep(MakePlaceBytes(11, 512), false));
    SetRecord(1, 5, Keep(MakePlaceBytes(105, 523), false));
}

// Lays records 111 to 120 end to end from byte 12 on. Together they may take at most 500 bytes, as
// the copy does not check the end of the image. The lock must be free, since ReadPlace takes it.
Bytes Actuator::MakeEepromImage() const {
    Bytes image = MakePlaceBytes(512);
    auto place = image.begin() + 12;
    for (BYTE index = FirstIdentification; index <= LastIdentification; ++index) {
        place = std::ranges::copy(ReadPlace(index), place).out;
    }
    return image;
}

void Actuator::InstallPADirectory() {
    // The EEPROM has records 0 to 5; without this, 2 to 5 would remain beside the directory.
    ClearSlot(1);
    // One directory object of 8 entries, whose first 3 are the composite list.
    SetRecord(1, 0, Bytes{0, 0, 0, 1, 0, 1, 0, 8, 0, 1, 0, 3});
    // First entry and number of the physical, transducer and function blocks, then slot and index of each.
    SetRecord(1, 1, Bytes{1, 4,    0, 1,  1, 5,    0, 1, 1, 6,    0, 3, 1, 0x10, 0, 21,
                          1, 0x28, 0, 18, 1, 0x40, 0, 8, 1, 0x50, 0, 8, 1, 0x60, 0, 8});
}

void Actuator::InstallDatalogger() {
    for (int i = 0; i <= 255; ++i) {
        const BYTE index = static_cast<BYTE>(i);
        if (!ActuatorDatalogger::HasRecord(index)) continue;
        Record record;
        record.read = [this, index] {
            // Comes before the guard, because it reads the type through FindPlace, which locks
            // too.
            const auto generation = GetDataloggerGeneration();
            const std::lock_guard guard(lock_);
            return datalogger_.Read(generation, index);
        };
        record.write = [this, index](const Bytes& bytes) {
            const auto generation = GetDataloggerGeneration();
            const std::lock_guard guard(lock_);
            datalogger_.Write(generation, index, bytes);
        };
        SetRecord(2, index, std::move(record));
    }
}

ActuatorDatalogger::Generation Actuator::GetDataloggerGeneration() const {
    const ULONG type = ReadNumber(Type);
    return type == 17 || type == 18 ? ActuatorDatalogger::Generation::BuiltOnRequest
                                    : ActuatorDatalogger::Generation::Blocks;
}

// --- The valve ---

void Actuator::SetSelector(Selector selector) {
    const std::lock_guard guard(lock_);
    // Settles the movement up to now before it is stopped. Back on remote the valve stays where it
    // is until a new command comes.
    drive_.Advance(WindowTime());
    selector_ = selector;
    if (selector != Selector::Remote) drive_.Run({});
}

void Actuator::SetRelay(int number, bool on) {
    const std::lock_guard guard(lock_);
    // Relay 3 is 1 << 2, or 0x4. A number below 1 would make the shift undefined.
    const ULONG mask = 1u << (number - 1);
    relays_ = on ? relays_ | mask : relays_ & ~mask;
}

void Actuator::SetJammed(bool jammed) {
    const std::lock_guard guard(lock_);
    // The time up to now has to count with the old state; otherwise the valve would be jammed or
    // free in retrospect.
    drive_.Advance(WindowTime());
    drive_.isJammed = jammed;
}

ULONG Actuator::ReadLive(BYTE index) {
    const std::lock_guard guard(lock_);
    drive_.Advance(WindowTime());
    const auto torqueSetting = [](const ActuatorDrive::Direction& direction) {
        constexpr ULONG profiling = 1 << 7;
        return profiling | static_cast<ULONG>(direction.torqueSetting);
    };
    const auto measured = [](const ActuatorDrive::Direction& direction, int point) {
        return static_cast<ULONG>(direction.profile.at(static_cast<std::size_t>(point)));
    };
    switch (index) {
        case CommandWord: return command_;
        case Demand: return demand_;
        case Outputs: return relays_;
        case 30: return GetMovementStatus();
        case 31: return GetModuleStatus();
        case 32: return static_cast<ULONG>(drive_.GetTorque());
        case 33: return static_cast<ULONG>(drive_.GetPosition());
        case 42: return torqueSetting(drive_.closing);
        case 43: return torqueSetting(drive_.opening);
        case 66: return drive_.closing.starts;
        case 67: return drive_.opening.starts;
        default:
            // Indexes 44 to 54 are points 0 to 10 of the opening profile, and from 55 on those of
            // the closing one: 47 is opening point 3, 58 closing point 3. A new live row needs its
            // own case, or it is taken for a point.
            return index < 55 ? measured(drive_.opening, index - 44) : measured(drive_.closing, index - 55);
    }
}

// A valve at rest, closed and on remote, that has not given up reads 0x8000 + 0x0200 + 0x0020 +
// 0x0002 = 0x8222.
ULONG Actuator::GetMovementStatus() const {
    const bool isRemote = selector_ == Selector::Remote;
    return Join({
        {0x8000, true},  // the watchdog has not restarted the card
        {0x4000, command_ == GoToPosition && drive_.IsMoving()},
        {0x0800, drive_.HasGivenUp()},
        {0x0200, isRemote && !drive_.HasGivenUp()},  // monitor relay: ready for remote control
        {0x0080, selector_ == Selector::Local},
        {0x0040, selector_ == Selector::Stop},
        {0x0020, isRemote},
        {0x0010, drive_.IsOpening()},
        {0x0008, drive_.IsClosing()},
        {0x0004, drive_.GetPosition() == ActuatorDrive::open},
        {0x0002, drive_.GetPosition() == ActuatorDrive::closed},
        {0x0001, drive_.IsMoving()},
    });
}

// The two stroke bits depend on the last command, so the next other command clears them. A stroke
// refused at its start reads 0x1006.
ULONG Actuator::GetModuleStatus() const {
    const bool strokes = command_ == PartialStroke;
    return Join({
        {0x1000, strokes && (strokeFailed_ || drive_.HasGivenUp())},
        {0x0800, strokes && drive_.IsMoving()},
        {0x0004, true},  // the interlocks let it close
        {0x0002, true},  // and open
    });
}

void Actuator::WriteLive(BYTE index, ULONG value) {
    // Must come before the guard, as Obey reads records and then locks for itself.
    if (index == CommandWord) return Obey(value);
    const std::lock_guard guard(lock_);
    if (index == Demand) {
        if (value > ActuatorDrive::open) throw DeviceError::InvalidRange;
        // Only stores the target. The valve goes there when GoToPosition is commanded, and a later
        // change needs the command again.
        demand_ = value;
        return;
    }
    // Outputs: the relays stay as written, the other bits do something once.
    relays_ = value & 0x000F;
    if (value & 0x1000) datalogger_.Clear();
    if (value & 0x0800) drive_.closing.starts = 0;
    if (value & 0x0400) drive_.opening.starts = 0;
}

// The way and the patience are read before the guard, since reading a record locks. An unknown
// command is therefore refused with InvalidRange whatever the selector says, and any refused
// command leaves the last one in place.
void Actuator::Obey(ULONG command) {
    const std::vector<LONG> way = GetWay(command);
    const LONG patience = static_cast<LONG>(ReadNumber(JammedTime)) * 1000;
    const std::lock_guard guard(lock_);
    if (selector_ != Selector::Remote) throw DeviceError::StateConflict;
    drive_.Advance(WindowTime());
    command_ = command;
    // A partial stroke begins where it ends.
    strokeFailed_ = command == PartialStroke && drive_.GetPosition() != way.back();
    // A failed stroke gets an empty way, which stops the valve, yet it stays the last command so
    // that the module status can report it.
    drive_.Run(strokeFailed_ ? std::vector<LONG>() : way, patience);
}

// Gives the positions to visit in order; an empty way means stop. The command must be exactly one
// of the values: Close and Open together, 6, are refused.
std::vector<LONG> Actuator::GetWay(ULONG command) const {
    constexpr LONG closed = ActuatorDrive::closed;
    constexpr LONG open = ActuatorDrive::open;
    switch (command) {
        case 0:
        case Stop: return {};
        case Close: return {closed};
        case Open: return {open};
        case GoToPosition: return {static_cast<LONG>(ReadNumber(Demand))};
        case PartialStroke:
            // With 90 and bit 0x8000 set the way is 90 % and then open, so the valve dips and
            // returns.
            return {FromPercent(ReadNumber(StrokePosition)),
                    ReadNumber(StrokeStart) & 0x8000 ? open : closed};
        case EmergencyShutDown:
            switch (ReadNumber(ShutDownDirection)) {
                case 0: return {};
                case 2: return {open};
                case 3: return {FromPercent(ReadNumber(LostBusPosition))};
                default: return {closed};
            }
        default: throw DeviceError::InvalidRange;
    }
}
