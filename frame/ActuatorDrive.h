#pragma once

#include <array>
#include <vector>

#include "platform/system/Types.h"

// Motor, gear and valve of the simulated actuator. Positions count in 0.1 % from closed, torques in %.
class ActuatorDrive {
public:
    static constexpr LONG closed = 0;
    static constexpr LONG open = 1000;
    static constexpr LONG fullStroke = 30000;  // in milliseconds

    // What the actuator knows of its movements in one direction.
    struct Direction {
        LONG torqueSetting;                 // more it does not give
        ULONG starts;                       // of the contactor
        std::array<LONG, 11> profile = {};  // torque measured last at 0 %, 10 % ... 100 %
    };

    ActuatorDrive();

    // Moves as far as the time allows; before everything else that needs the present state.
    void Advance(DWORD now);
    // Goes to each position in turn; no position stops the motor. Against a jammed valve it gives up after so
    // many milliseconds.
    void Run(std::vector<LONG> way, LONG patience = 0);

    LONG GetPosition() const { return travel_ / (fullStroke / open); }
    bool IsOpening() const { return !way_.empty() && way_.front() > travel_; }
    bool IsClosing() const { return !way_.empty() && way_.front() < travel_; }
    bool IsMoving() const { return !way_.empty() && !isJammed; }
    LONG GetTorque() const;
    bool HasGivenUp() const { return hasGivenUp_; }  // until it is to move again

    bool isJammed = false;
    Direction opening{.torqueSetting = 80, .starts = 1198};
    Direction closing{.torqueSetting = 65, .starts = 1203};

private:
    void StartNext();
    void MeasureTo(LONG travel);

    DWORD time_;
    LONG travel_ = 0;        // in milliseconds of movement from closed
    std::vector<LONG> way_;  // the next ends of travel_; the first one is never reached yet
    LONG patience_ = 0;
    LONG stalled_ = 0;  // for so long, against a jammed valve
    bool hasGivenUp_ = false;
};
