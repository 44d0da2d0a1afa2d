#include "ui/datalogger/TorqueRecord.h"

#include <gtest/gtest.h>

#include "platform/system/File.h"

namespace {

class TorqueRecord : public testing::Test {
protected:
    ~TorqueRecord() override { std::remove(ToNativePath(path).c_str()); }

    std::string Written() const {
        std::string bytes;
        EXPECT_EQ(ReadWholeFile(path, bytes), 0u);
        return bytes;
    }

    const std::wstring path = FromNativePath(
        testing::TempDir() + "Ω " + testing::UnitTest::GetInstance()->current_test_info()->name() + ".csv");
    const SYSTEMTIME time{.wYear = 2026, .wMonth = 12, .wDay = 3, .wHour = 15, .wMinute = 4, .wSecond = 5};
};

TEST_F(TorqueRecord, IsWrittenAsTwelveLinesInWindows1252) {
    CTorqueRecord record{
        .closing = {.setting = L"60", .contactorCounts = L"1234", .measured = {}},
        .opening = {.setting = L"80 µ€", .contactorCounts = L"4294967295", .measured = {}},
    };
    for (std::size_t i = 0; i < 11; ++i) {
        record.closing.measured[i] = std::to_wstring(20 + i);
        record.opening.measured[i] = std::to_wstring(120 - i);
    }
    ASSERT_TRUE(record.WriteCsv(path, time));
    EXPECT_EQ(Written(),
              "Talvex Actuator Torque Record 2026 Dec 03 03:04:05 PM\r\n"
              "\r\n"
              "Close Torque Setting;60\r\n"
              "Open Torque Setting;80 \xB5\x80\r\n"
              "\r\n"
              "Close Contactor Counts;1234\r\n"
              "Open Contactor Counts;4294967295\r\n"
              "\r\n"
              "Actuator Position;0%;10%;20%;30%;40%;50%;60%;70%;80%;90%;100%\r\n"
              "Measured Closing Torque;20;21;22;23;24;25;26;27;28;29;30\r\n"
              "Measured Opening Torque;120;119;118;117;116;115;114;113;112;111;110\r\n"
              "\r\n");

    // An empty one in its place.
    ASSERT_TRUE(CTorqueRecord().WriteCsv(path, time));
    EXPECT_NE(Written().find("\r\nClose Torque Setting;\r\n"), std::string::npos);
    EXPECT_TRUE(Written().ends_with("\r\nMeasured Opening Torque;;;;;;;;;;;\r\n\r\n"));
}

TEST_F(TorqueRecord, TellsTheTimeInTwelveHours) {
    for (const auto& [hour, shown] :
         {std::pair{0, "12:04:05 AM"}, {11, "11:04:05 AM"}, {12, "12:04:05 PM"}}) {
        SYSTEMTIME then = time;
        then.wHour = static_cast<WORD>(hour);
        ASSERT_TRUE(CTorqueRecord().WriteCsv(path, then));
        EXPECT_NE(Written().find(shown), std::string::npos) << hour;
    }
}

TEST_F(TorqueRecord, TellsWhenItIsNotWritten) {
    EXPECT_FALSE(CTorqueRecord().WriteCsv(L"C:\\proc\\Torque.csv", time)) << "nobody can make a file there";
    EXPECT_FALSE(CTorqueRecord().WriteCsv(L"C:\\dev\\full", time)) << "which has no room";
}

}  // namespace
