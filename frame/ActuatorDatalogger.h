#pragma once

#include <vector>

#include "platform/system/Types.h"

// The datalogger of the simulated actuator, of both generations, behind the records of slot 2. The
// blocks and the log hold the bytes of MakePlaceBytes().
class ActuatorDatalogger {
public:
    using Bytes = std::vector<BYTE>;
    enum class Generation { Blocks, BuiltOnRequest };

    static constexpr BYTE header = 254;  // of both generations

    // Whether one of the generations has the record.
    static bool HasRecord(BYTE index);

    // Throw a DeviceError. Reads change the state: a log that is being built is ready after some looks at its
    // status, and each chunk is the next one.
    Bytes Read(Generation generation, BYTE index);
    void Write(Generation generation, BYTE index, const Bytes& bytes);

    // Forgets what was logged.
    void Clear() { rows_ = 0; }

private:
    enum State : BYTE { Idle = 0, Building = 1, Ready = 2 };  // as the status tells it

    Bytes ReadBlock(BYTE index) const;
    Bytes ReadStatus();
    Bytes ReadChunk();
    void Build();

    std::size_t rows_ = 40;
    State state_ = Idle;
    int looks_ = 0;  // at the status, until the log is ready
    bool isFromSet_ = false;
    bool isToSet_ = false;
    Bytes log_;
    std::size_t next_ = 0;  // where the next chunk begins
    std::size_t chunkLength_ = 0;
};
