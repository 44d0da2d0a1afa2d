#include "frame/ActuatorDrive.h"

#include <algorithm>
#include <cstdlib>

#include "platform/window/Timer.h"

namespace {

constexpr LONG step = ActuatorDrive::fullStroke / 10;

// The torque that the valve needs at 0 %, 10 % ... 100 %: most where it leaves and reaches its seat.
constexpr std::array<LONG, 11> openingTorques = {58, 43, 35, 32, 30, 29, 29, 30, 31, 34, 41};
constexpr std::array<LONG, 11> closingTorques = {52, 39, 33, 30, 28, 28, 27, 28, 29, 31, 36};

// No two strokes need quite the same.
LONG TorqueAt(const std::array<LONG, 11>& torques, LONG travel, ULONG starts) {
    const auto before = static_cast<std::size_t>(travel / step);
    const auto after = std::min(before + 1, torques.size() - 1);
    return torques[before] + (torques[after] - torques[before]) * (travel % step) / step +
           static_cast<LONG>(starts % 4);
}

}  // namespace

ActuatorDrive::ActuatorDrive() : time_(WindowTime()) {
    for (std::size_t i = 0; i < opening.profile.size(); ++i) {
        const LONG travel = static_cast<LONG>(i) * step;
        opening.profile[i] = TorqueAt(openingTorques, travel, opening.starts);
        closing.profile[i] = TorqueAt(closingTorques, travel, closing.starts);
    }
}

void ActuatorDrive::Advance(DWORD now) {
    // A test's clock that ends sets the time back.
    LONG left = std::max(static_cast<LONG>(now - time_), 0);
    time_ = now;
    while (left > 0 && !way_.empty()) {
        if (isJammed) {
            stalled_ += left;
            if (stalled_ < patience_) return;
            way_.clear();
            hasGivenUp_ = true;
            return;
        }
        stalled_ = 0;
        const LONG travel = travel_ + std::clamp(way_.front() - travel_, -left, left);
        left -= std::abs(travel - travel_);
        MeasureTo(travel);
        travel_ = travel;
        if (travel_ == way_.front()) StartNext();
    }
}

void ActuatorDrive::Run(std::vector<LONG> way, LONG patience) {
    const bool wasOpening = IsOpening();
    const bool wasClosing = IsClosing();
    way_ = std::move(way);
    for (LONG& end : way_) end = std::clamp(end, closed, open) * (fullStroke / open);
    patience_ = patience;
    stalled_ = 0;
    if (!way_.empty()) hasGivenUp_ = false;
    // A contactor that is closed already does not start again.
    if ((wasOpening && IsOpening()) || (wasClosing && IsClosing())) return;
    StartNext();
}

LONG ActuatorDrive::GetTorque() const {
    if (way_.empty()) return 0;
    if (IsOpening())
        return isJammed ? opening.torqueSetting : TorqueAt(openingTorques, travel_, opening.starts);
    return isJammed ? closing.torqueSetting : TorqueAt(closingTorques, travel_, closing.starts);
}

void ActuatorDrive::StartNext() {
    while (!way_.empty() && way_.front() == travel_) way_.erase(way_.begin());
    if (IsOpening()) ++opening.starts;
    if (IsClosing()) ++closing.starts;
}

void ActuatorDrive::MeasureTo(LONG travel) {
    Direction& direction = IsOpening() ? opening : closing;
    const auto& torques = IsOpening() ? openingTorques : closingTorques;
    const auto [from, to] = std::minmax(travel_, travel);
    for (std::size_t i = 0; i < torques.size(); ++i) {
        const LONG point = static_cast<LONG>(i) * step;
        if (from <= point && point <= to) direction.profile[i] = TorqueAt(torques, point, direction.starts);
    }
}
