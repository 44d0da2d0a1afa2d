#include "frame/Actuator.h"

#include <gtest/gtest.h>

TEST(SimulatedActuator, HasTheRecordsOfARealOne) {
    Actuator actuator;
    const auto lengths = [&](BYTE slot, int first, int last) {
        std::vector<std::size_t> found;
        for (int index = first; index <= last; ++index) {
            found.push_back(actuator.Read(slot, static_cast<BYTE>(index)).size());
        }
        return found;
    };
    std::vector<int> refused;
    for (int index = 1; index <= 120; ++index) {
        try {
            actuator.Read(0, static_cast<BYTE>(index));
        } catch (DeviceError error) {
            EXPECT_EQ(error, DeviceError::InvalidIndex);
            refused.push_back(index);
        }
    }
    EXPECT_EQ(refused, (std::vector{19, 23, 28, 37, 38, 39, 41, 69, 110}));
    EXPECT_EQ(lengths(0, 14, 18), (std::vector<std::size_t>{1, 2, 1, 2, 1}));
    EXPECT_EQ(lengths(0, 117, 120), (std::vector<std::size_t>{16, 16, 48, 67}));

    actuator.InstallPADirectory();
    EXPECT_EQ(lengths(1, 0, 1), (std::vector<std::size_t>{12, 32}));
    actuator.InstallEeprom();
    EXPECT_EQ(lengths(1, 0, 5), (std::vector<std::size_t>{130, 130, 130, 130, 11, 105}));
}
