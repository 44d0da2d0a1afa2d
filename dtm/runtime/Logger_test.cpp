#include "dtm/runtime/Logger.h"

#include <filesystem>
#include <fstream>
#include <gmock/gmock.h>
#include <thread>

#include "dtm/runtime/LogCapture.h"
#include "platform/system/Text.h"
#include "platform/xml/Dom.h"

namespace {

// A folder such as a user may have.
class LoggerFile : public testing::Test {
protected:
    LoggerFile() {
        std::filesystem::remove_all(folder_);
        std::filesystem::create_directories(folder_);
    }
    ~LoggerFile() override { std::filesystem::remove_all(folder_); }

    std::string Read() {
        std::ifstream file(folder_ / "DTM.log", std::ios::binary);
        return {std::istreambuf_iterator<char>(file), {}};
    }
    void Write(const std::string& text) { std::ofstream(folder_ / "DTM.log", std::ios::binary) << text; }

    ComApartment apartment_;
    const std::filesystem::path folder_ =
        std::filesystem::path(testing::TempDir()) /
        (std::string("O'Neill & \"S\xC3\xB6hne\" <") +
         testing::UnitTest::GetInstance()->current_test_info()->name() + ">");
    const std::wstring path_ = FromUtf8("C:" + (folder_ / "DTM.log").string());
    CLogger logger_;
};

TEST_F(LoggerFile, WritesRecordsInUtf8) {
    EXPECT_FALSE(logger_.Log(LogLevel::Error, L"", L"", L"too early"));
    ASSERT_TRUE(logger_.Configure(BuildLoggerConfiguration(path_, L"1", L"LOG_LEVEL_WARNING")));
    EXPECT_TRUE(logger_.Log(LogLevel::Error, L"Ventil \u00FC", L"CThing::Find (Thing.cpp:42)", L"message",
                            L"one\ntwo\r\nthree"));
    EXPECT_TRUE(logger_.Log(LogLevel::Warning, L"", L"place", L"message"));
    EXPECT_FALSE(logger_.Log(LogLevel::Info, L"", L"place", L"too much"));
    EXPECT_TRUE(logger_.WriteText(L"whatever the level"));

    const std::string prefix =
        "\\[[0-9]{4}-[0-9]{2}-[0-9]{2} [ 12][0-9]:[0-9]{2}:[0-9]{2}\\.[0-9]{3}] \\[TID=[0-9]+] ";
    EXPECT_THAT(Read(),
                testing::MatchesRegex(prefix +
                                      "Level: 1, Ventil \xC3\xBC\r\nCThing::Find \\(Thing.cpp:42\\)\r\n"
                                      "message\r\none\r\ntwo\r\nthree\r\n" +
                                      prefix + "Level: 2\r\nplace\r\nmessage\r\n\r\n" + prefix +
                                      "whatever the level\r\n"));
}

TEST_F(LoggerFile, EmptiesTheFileForTruncateOneOnly) {
    for (const auto& [truncate, kept] : {std::pair(L"true", true), {L"", true}, {L"1", false}}) {
        Write("old\r\n");
        logger_.Close();
        ASSERT_TRUE(logger_.Configure(BuildLoggerConfiguration(path_, truncate, L"1")));
        logger_.WriteText(L"new");
        EXPECT_EQ(Read().starts_with("old\r\n["), kept) << Read();
        EXPECT_TRUE(Read().ends_with("] new\r\n"));
    }
}

TEST_F(LoggerFile, KeepsItsFirstConfiguration) {
    EXPECT_FALSE(logger_.Configure(L"<Configuration"));
    EXPECT_FALSE(logger_.Configure(L"<Configuration outFile=''/>"));
    EXPECT_FALSE(logger_.Configure(L"<Configuration outFile='C:\\no such folder\\DTM.log'/>"));
    EXPECT_TRUE(logger_.Configure(BuildLoggerConfiguration(path_, L"1", L"1")));
    EXPECT_TRUE(logger_.Configure(BuildLoggerConfiguration(path_ + L"2", L"1", L"5")));
    EXPECT_FALSE(logger_.Log(LogLevel::Warning, L"", L"", L""));
    EXPECT_TRUE(logger_.WriteText(L"here"));
    EXPECT_THAT(Read(), testing::HasSubstr("here"));
    EXPECT_FALSE(std::filesystem::exists(folder_ / "DTM.log2"));
}

TEST_F(LoggerFile, StopsBehindItsMaximumSize) {
    Write("12345");
    ASSERT_TRUE(
        logger_.Configure(L"<Configuration outFile=\"" + EscapeXmlAttribute(path_) + L"\" maxSize='5'/>"));
    EXPECT_TRUE(logger_.WriteText(L"the last one"));
    EXPECT_FALSE(logger_.WriteText(L"one too many"));
    EXPECT_TRUE(Read().ends_with("the last one\r\n"));
}

TEST_F(LoggerFile, TellsTheSameErrorOnce) {
    ASSERT_TRUE(logger_.Configure(BuildLoggerConfiguration(path_, L"1", L"2")));
    for (const wchar_t* valve : {L"Valve 7", L"Valve 8", L"Valve 7"}) {
        logger_.Log(LogLevel::Error, valve, L"place", L"no answer");
    }
    EXPECT_THAT(Read(), testing::MatchesRegex("\\[[^[]*\\[[^[]*Valve 7[^[]*\\[[^[]*\\[[^[]*Valve 8[^[]*"));
}

TEST_F(LoggerFile, TakesRecordsOfManyThreadsAndHosts) {
    CLogger otherHost;
    constexpr int threadCount = 4, recordCount = 200;
    std::vector<std::thread> threads;
    for (int i = 0; i < threadCount; ++i) {
        threads.emplace_back([&, &logger = i % 2 ? logger_ : otherHost] {
            // Every DTM configures the logger when it starts.
            ComApartment apartment;
            EXPECT_TRUE(logger.Configure(BuildLoggerConfiguration(path_, L"0", L"5")));
            for (int n = 0; n < recordCount; ++n) logger.Log(LogLevel::Trace, L"", L"one", L"two", L"three");
        });
    }
    for (std::thread& thread : threads) thread.join();

    // Between the ends of the records there is nothing but the beginning of the next one.
    constexpr std::string_view recordEnd = "] Level: 4\r\none\r\ntwo\r\nthree\r\n";
    const std::string text = Read();
    int count = 0;
    std::size_t begin = 0;
    for (std::size_t end; (end = text.find(recordEnd, begin)) != text.npos; begin = end + recordEnd.size()) {
        EXPECT_THAT(text.substr(begin, end - begin), testing::MatchesRegex("\\[[-0-9 .:]+] \\[TID=[0-9]+"));
        ++count;
    }
    EXPECT_EQ(count, threadCount * recordCount);
    EXPECT_EQ(begin, text.size());
}

TEST(Logger, WritesToTheDebuggerWithoutAFile) {
    LogCapture log(L"3");
    GetLogger().Log(LogLevel::Info, L"Valve7", L"place", L"message", L"details");
    GetLogger().Log(LogLevel::Trace, L"Valve7", L"place", L"message", L"details");
    EXPECT_THAT(log.GetRecords(), testing::ElementsAre(L"Level: 3, Valve7\nplace\nmessage\ndetails\n"));
}

TEST(Logger, ReadsLevelsByNameAndNumber) {
    EXPECT_EQ(TextToLogLevel(L"LOG_LEVEL_LIBRARY_TRACE"), LogLevel::LibraryTrace);
    EXPECT_EQ(TextToLogLevel(L"LOG_LEVEL_TRACE"), LogLevel::Trace);
    EXPECT_EQ(TextToLogLevel(L"3"), LogLevel::Info);
    for (const wchar_t* text : {L"9", L"0", L"log_level_trace", L"", L"LOG_LEVEL_ERROR"}) {
        EXPECT_EQ(TextToLogLevel(text), LogLevel::Error) << text;
    }
}

}  // namespace
