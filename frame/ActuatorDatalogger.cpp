#include "frame/ActuatorDatalogger.h"

#include <algorithm>
#include <string_view>

#include "frame/ActuatorRecords.h"

namespace {

using Bytes = ActuatorDatalogger::Bytes;

// The records of a log that is built on request, in the order in which a master uses them: it clears the
// control, asks for everything, starts the build, looks at the status until the log is ready, and reads it.
enum Index : BYTE { Control = 3, From = 1, To = 2, Status = 4, Size = 5, ReadOut = 6, Chunk = 7 };

constexpr std::size_t blockLength = 64;
constexpr BYTE erased = 0xFF;
constexpr int looksOfABuild = 3;

// The log begins with 213 bytes, among them the number of rows; a row takes 17 more.
constexpr std::size_t rowCountPlace = 205;
constexpr std::size_t firstRow = 213;
constexpr std::size_t rowLength = 17;

bool IsBlock(BYTE index) {
    return index <= 127 || (index >= 192 && index <= 199) || (index >= 208 && index <= 224) || index == 240;
}

void Put(Bytes& bytes, std::size_t place, std::string_view text) {
    std::ranges::copy(text, bytes.begin() + static_cast<std::ptrdiff_t>(place));
}

Bytes ReadHeader() {
    Bytes header = MakePlaceBytes(132);
    Put(header, 13, "000117936000");  // the seconds that the actuator has counted
    Put(header, 64, "2.14");          // its main software
    return header;
}

}  // namespace

bool ActuatorDatalogger::HasRecord(BYTE index) {
    return IsBlock(index) || index == header;  // the others have indexes of blocks
}

Bytes ActuatorDatalogger::Read(Generation generation, BYTE index) {
    if (index == header) return ReadHeader();
    if (generation == Generation::Blocks) return ReadBlock(index);
    switch (index) {
        case From:
        case To:
        case Control:
        case ReadOut: throw DeviceError::AccessDenied;
        case Status: return ReadStatus();
        case Size: return ToBytes(static_cast<ULONG>(log_.size()), 4);
        case Chunk: return ReadChunk();
        default: throw DeviceError::InvalidIndex;
    }
}

void ActuatorDatalogger::Write(Generation generation, BYTE index, const Bytes& bytes) {
    if (generation == Generation::Blocks || index == header) throw DeviceError::AccessDenied;
    const Bytes everything(4, 0xFF);
    const auto expectLength = [&](std::size_t length) {
        if (bytes.size() != length) throw DeviceError::InvalidLength;
    };
    switch (index) {
        case From:
        case To:
            expectLength(4);
            (index == From ? isFromSet_ : isToSet_) = bytes == everything;
            break;
        case Control:
            expectLength(4);
            if (ToNumber(bytes) > 1) throw DeviceError::InvalidRange;
            state_ = Idle;
            log_.clear();
            if (ToNumber(bytes) == 1 && isFromSet_ && isToSet_) {
                state_ = Building;
                looks_ = 0;
            }
            isFromSet_ = isToSet_ = false;
            break;
        case ReadOut:
            expectLength(5);
            next_ = ToNumber({bytes.begin(), bytes.begin() + 4});
            chunkLength_ = bytes[4];
            break;
        case Status:
        case Size:
        case Chunk: throw DeviceError::AccessDenied;
        default: throw DeviceError::InvalidIndex;
    }
}

Bytes ActuatorDatalogger::ReadBlock(BYTE index) const {
    if (!IsBlock(index)) throw DeviceError::InvalidIndex;
    return rows_ == 0 ? Bytes(blockLength, erased) : MakePlaceBytes(blockLength, index * blockLength);
}

Bytes ActuatorDatalogger::ReadStatus() {
    const State state = state_;
    if (state_ == Building && ++looks_ == looksOfABuild) Build();
    return {0, 0, state, 0};
}

void ActuatorDatalogger::Build() {
    log_ = MakePlaceBytes(firstRow + rows_ * rowLength);
    log_[rowCountPlace] = 0;
    log_[rowCountPlace + 1] = 0;
    log_[rowCountPlace + 2] = static_cast<BYTE>(rows_);
    state_ = Ready;
}

// A chunk has its full length, whatever is left of the log.
Bytes ActuatorDatalogger::ReadChunk() {
    if (next_ >= log_.size()) return {};
    const auto begin = log_.begin() + static_cast<std::ptrdiff_t>(next_);
    Bytes bytes(begin, begin + static_cast<std::ptrdiff_t>(std::min(chunkLength_, log_.size() - next_)));
    next_ += bytes.size();
    bytes.resize(chunkLength_, erased);
    return bytes;
}
